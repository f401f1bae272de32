#pragma once
#include "editor/challenges/LevelEditorChallengeData.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Button;
class ChallengeConfigUI;
class Dropdown;
class Label;
struct LevelEditorLevelData;

// The rows of ChallengeConfigUI.

/// One of the player's challenges.
class ChallengeListItemDisplay final : public Component
{
public:
    Ref<Label> Name;
    /// Shown while the challenge is being edited.
    Ref<Object> HighlightImage;

    static void Describe(TypeOf<ChallengeListItemDisplay>& type);
    /// Never empty.
    static std::string NameOf(const LevelEditorChallengeData& challenge);

    void Populate(std::shared_ptr<LevelEditorChallengeData> challenge);
    void OnClick();

    void OnCreated() override;

private:
    void refreshHighlight();

    std::shared_ptr<LevelEditorChallengeData> _challengeItem;
};

/// One level of a challenge.
class LevelEditorChallengeLevelDisplay final : public Component
{
public:
    Ref<Object> DeleteButton, MoveUpButton, MoveDownButton;
    Ref<Label> LevelName;
    Ref<Dropdown> DifficultiesDropdown;
    Ref<Label> EnemiesListLabel;
    /// Minimum height. The row grows if the label needs more.
    float LowestHeight = 0;
    Ref<Label> DialogueTagLabel;
    /// Only one of them is shown.
    Ref<Object> LevelInfoBox, LevelNotFoundBox;
    Ref<Label> LevelNotFoundMessage;

    static void Describe(TypeOf<LevelEditorChallengeLevelDisplay>& type);

    /// Shows the challenge's level at that index.
    void Populate(ChallengeConfigUI& editor, int index);
    void ShowUpDown(bool up, bool down);

    // Its controls.
    void OnDeleteClicked();
    void OnMoveUpClicked();
    void OnMoveDownClicked();
    void OnSelectedDiffiultyChanged();
    void OnDialogueButtonClicked();

private:
    void refreshEnemies();

    Ref<ChallengeConfigUI> _editor;
    int _index = 0;
    std::shared_ptr<const LevelEditorLevelData> _levelData;
};

} // namespace tarnwick
