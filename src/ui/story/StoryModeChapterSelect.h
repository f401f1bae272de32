#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Label;
class MetagameProgressManager;
class Rectangle;

/// Lets players continue the story where they stopped, or replay a chapter that they have already reached.
class StoryModeChapterSelect : public GamePanel
{
public:
    /// Replaces the "Continue" button once the story is finished.
    Ref<Object> CongratsText;
    Ref<Object> ContinueButton;
    /// The first names the chapter that the player has reached; the second says "Continue" or "New Game".
    Ref<Label> ContinueDetails, ContinueButtonLabel;
    Ref<Object> RestartChapter1Button, RestartChapter2Button, RestartChapter3Button, RestartChapter4Button,
        RestartChapter5Button;
    Ref<Dropdown> StoryModeDifficultyDropDown;
    /// The background of the chapter buttons, and its height if the last chapter is hidden.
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
    /// Asks first if the player loses something by it.
    void startChapter(void (MetagameProgressManager::*reset)());

    /// False while the controls are being filled. Changes are ignored then.
    bool _hasPopulatedSettings = false;
};

} // namespace tarnwick
