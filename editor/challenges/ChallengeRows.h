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

// The lines of ChallengeConfigUI.

/// One of the player's challenges.
class ChallengeListItemDisplay final : public Component
{
public:
    Ref<Label> Name;
    /// Seen while it is being edited.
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

/// One of a challenge's levels.
class LevelEditorChallengeLevelDisplay final : public Component
{
public:
    Ref<Object> DeleteButton, MoveUpButton, MoveDownButton;
    Ref<Label> LevelName;
    Ref<Dropdown> DifficultiesDropdown;
    Ref<Label> EnemiesListLabel;
    /// The line is as high as that label needs, and at least this.
    float LowestHeight = 0;
    Ref<Label> DialogueTagLabel;
    /// One of them is shown.
    Ref<Object> LevelInfoBox, LevelNotFoundBox;
    Ref<Label> LevelNotFoundMessage;

    static void Describe(TypeOf<LevelEditorChallengeLevelDisplay>& type);

    /// With the challenge's level at that place.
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
