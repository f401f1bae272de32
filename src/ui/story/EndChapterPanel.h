#pragma once

#include "ui/story/ChapterEnding.h"

namespace tarnwick
{

class Label;

/// The end of the fourth chapter. If the fifth chapter is not available, it leads to the main menu.
class EndChapterPanel : public ChapterEnding
{
public:
    bool GoToMainMenu = false;
    /// The text of the button. Optional.
    Ref<Label> ButtonLabel;

    static void Describe(TypeOf<EndChapterPanel>& type);

    void Show() override;
    void OnMainMenuClicked() override;
};

} // namespace tarnwick
