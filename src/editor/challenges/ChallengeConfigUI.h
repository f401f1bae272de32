#pragma once
#include "editor/challenges/LevelEditorChallengeData.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class ChallengeListItemDisplay;
class Label;
class LevelEditorChallengeLevelDisplay;
class Slider;
class TextInput;
class Toggle;
struct LevelEditorLevelData;
struct LevelFileEntry;

/// Lets players build challenges out of levels, set their rules, and playtest them. Every change is saved at once.
class ChallengeConfigUI final : public GamePanel
{
public:
    // The list of all the player's challenges.
    Ref<Object> ChallengeListContainer;
    Ref<ChallengeListItemDisplay> ChallengeListItemDisplayTemplate;

    // The challenge that is being edited.
    Ref<TextInput> EditChallengeTitle, EditChallengeDescription;
    Ref<Object> ChallengeLevelsContainer;
    Ref<LevelEditorChallengeLevelDisplay> LevelEditorChallengeLevelDisplayTemplate;
    Ref<Object> AddLevelButton, PlaytestChallengeButton;
    /// Shows why the challenge cannot be played.
    Ref<Object> ChallengeExportErrorArea;
    Ref<Label> ChallengeExportErrorText;
    /// Only one of them is shown: a challenge can be published once it has been beaten.
    Ref<Object> MustBeatChallengeUI, PublishToWorkshopButton;
    /// Shows that the challenge is being published, or the result.
    Ref<Label> PublishingToWorkshopStatus;
    /// Shown for published challenges.
    Ref<Object> OpenInWorkshopButton, RemoveWorkshopButton;

    // The choice of gameplay modifiers.
    Ref<Object> GameModifierSelectionScreen;
    Ref<Toggle> GameModifierArmorToggle, GameModifierGreatswordToggle, GameModifierRandomUpgradeToggle,
        GameModifierMindTransferToggle;
    Ref<Object> MindTransferSliderRoot;
    Ref<Slider> GameModifierMindTransferSlider;
    Ref<Label> GameModifierMindTransferLabel;

    static void Describe(TypeOf<ChallengeConfigUI>& type);

    void Show();
    void Hide() override;
    /// The first step back closes the choice of modifiers.
    bool StepBack(const BackPress& press) override;

    void LoadLatestOrCreateChallenge();
    void CreateAndEditNewChallenge();
    void PopulateWithChallenge(std::shared_ptr<LevelEditorChallengeData> levelEditorChallengeData);
    /// Null until a challenge is being edited.
    const std::shared_ptr<LevelEditorChallengeData>& GetCurrentlyEditedChallenge() const
    {
        return _currentChallengeData;
    }
    /// Includes text that is still being typed. Call this after every change.
    void SaveChallengeData();
    /// Call this before saving if the change means that the challenge has to be beaten again.
    void BumpSavedVersionNumber() { ++_currentChallengeData->SavedVersionNumber; }
    void OnDeleteChallengePressed();

    // The levels of the challenge.
    void OnAddLevelButtonPressed();
    void AddLevelFileEntry(const LevelFileEntry& levelFileEntry);
    void RemoveItemAtIndex(int i);
    void MoveItemAtIndexUp(int i) { swapIndices(i, i - 1); }
    void MoveItemAtIndexDown(int i) { swapIndices(i, i + 1); }
    void SetItemDifficulty(int itemIndex, int difficultyIndex);
    void SetItemDialogueTagOverride(int itemIndex, const std::string& tagOverride);
    /// Returns the level without its objects, or null if it cannot be read. Each level is read once while the panel is
    /// open.
    std::shared_ptr<const LevelEditorLevelData> GetLevel(const std::string& levelPath);

    // The rules of the challenge.
    void OnConfigureUpgradesClicked();
    void ShowGameModifierDisplay();
    void OnGameModifierUIElementsUpdated();
    void OnCloseGameModifierDialogClicked();

    // Playtesting.
    void PlaytestCurrentChallenge();
    /// Returns true if the challenge cannot be played.
    bool ValidateChallengeAndDisplayError();
    void RefreshButtonsBasedOnChallengeBeaten();

    // Publishing.
    void OnPublishToWorkshopPressed();
    bool HasCreatedWorkshopItem() const { return _currentChallengeData->WorkshopUploadID != 0; }
    void OnOpenInWorkshopClicked();
    void OnRemoveFromWorkshopButtonClicked();

    void OnCreated() override;
    void OnFrame() override;

private:
    void populateChallengeList();
    void refreshLevelsList();
    void refreshMindTransfers();
    void swapIndices(int a, int b);
    LevelAndDifficulty* itemAt(int index) const;
    void storeTypedTexts();
    void createAndUpdateWorkshopItem();
    void showStatus(const std::string& text);

    std::shared_ptr<LevelEditorChallengeData> _currentChallengeData;
    std::vector<Ref<LevelEditorChallengeLevelDisplay>> _levelDisplays;
    std::map<std::string, std::shared_ptr<const LevelEditorLevelData>> _levels;
    bool _isPopulatingGameModifierToggles = false, _isPublishing = false;
};

} // namespace tarnwick
