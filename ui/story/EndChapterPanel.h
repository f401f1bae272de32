#pragma once

#include "ui/story/ChapterEnding.h"

namespace tarnwick
{

class Label;

/// The end of the fourth chapter. Where the fifth is not offered, it leads to the main menu.
class EndChapterPanel : public ChapterEnding
{
public:
    bool GoToMainMenu = false;
    /// Of the button; may be none.
    Ref<Label> ButtonLabel;

    static void Describe(TypeOf<EndChapterPanel>& type);

    void Show() override;
    void OnMainMenuClicked() override;
};

} // namespace tarnwick
