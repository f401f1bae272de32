#pragma once

#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// What the screens that end a chapter have in common: one button, which leads into the next one.
class ChapterEnding : public InteractableBehaviour
{
public:
    static void Describe(TypeOf<ChapterEnding>& type)
    {
        type.Base<GamePanel>();
        type.Method("OnMainMenuClicked", &ChapterEnding::OnMainMenuClicked);
    }

    virtual void Show() { Self().SetActive(true); }
    /// With a new run, which begins where the next chapter does.
    virtual void OnMainMenuClicked();
    /// The pause menu opens above it.
    bool StepBack(const BackPress&) override { return false; }
};

} // namespace tarnwick
