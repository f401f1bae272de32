#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Label;
class Rectangle;

/// Where the story begins: the player goes on where he stopped, or plays a chapter again that he has come to before.
class StoryModeChapterSelect : public GamePanel
{
public:
    /// Takes the place of the way on once the story is finished.
    Ref<Object> CongratsText;
    Ref<Object> ContinueButton;
    /// The chapter at which the player stands; and "Continue", or "New Game".
    Ref<Label> ContinueDetails, ContinueButtonLabel;
    Ref<Object> RestartChapter1Button, RestartChapter2Button, RestartChapter3Button, RestartChapter4Button,
        RestartChapter5Button;
    Ref<Dropdown> StoryModeDifficultyDropDown;
    /// The plate that holds the chapters, and how high it is without the last one.
    Ref<Rectangle> ChapterPlate;
    float HeightIfHidingChapter5 = 0;

    static void Describe(TypeOf<StoryModeChapterSelect>& type);

    void Show();
    void OnExitClicked();
    bool StepBack(const BackPress&) override { return OnExitClicked(), true; }
    bool ShouldDisplay() const { return true; }
    bool ShouldDisplayContinueButton() const;

    void OnContinueClicked();
    void OnChapter1Clicked();
    void OnChapter2Clicked();
    void OnChapter3Clicked();
    void OnChapter4Clicked();
    void OnChapter5Clicked();
    void OnStoryDifficultyDropdownChanged();

private:
    void showWayOn(bool canGoOn);
    void showChapters();

    /// Off while the game itself fills in the controls.
    bool _hasPopulatedSettings = false;
};

} // namespace tarnwick
