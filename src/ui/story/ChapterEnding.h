#pragma once

#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// Base of the screens that end a chapter. They have one button, which leads to the next chapter.
class ChapterEnding : public InteractableBehaviour
{
public:
    static void Describe(TypeOf<ChapterEnding>& type)
    {
        type.Base<GamePanel>();
        type.Method("OnMainMenuClicked", &ChapterEnding::OnMainMenuClicked);
    }

    virtual void Show() { Self().SetActive(true); }
    /// Starts a new run at the beginning of the next chapter.
    virtual void OnMainMenuClicked();
    /// The press is left to the pause menu, which opens on top.
    bool StepBack(const BackPress&) override { return false; }
};

} // namespace tarnwick
