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

/// Where the player puts levels together to challenges, gives those their rules and tries them out. Every change is
/// saved at once.
class ChallengeConfigUI final : public GamePanel
{
public:
    // All of his challenges.
    Ref<Object> ChallengeListContainer;
    Ref<ChallengeListItemDisplay> ChallengeListItemDisplayTemplate;

    // The one that is being edited.
    Ref<TextInput> EditChallengeTitle, EditChallengeDescription;
    Ref<Object> ChallengeLevelsContainer;
    Ref<LevelEditorChallengeLevelDisplay> LevelEditorChallengeLevelDisplayTemplate;
    Ref<Object> AddLevelButton, PlaytestChallengeButton;
    /// Why it cannot be played.
    Ref<Object> ChallengeExportErrorArea;
    Ref<Label> ChallengeExportErrorText;
    /// One of them is shown: it can be published once it was beaten.
    Ref<Object> MustBeatChallengeUI, PublishToWorkshopButton;
    /// That it is being published, or what has come of it.
    Ref<Label> PublishingToWorkshopStatus;
    /// For one that is published.
    Ref<Object> OpenInWorkshopButton, RemoveWorkshopButton;

    // What is different in it.
    Ref<Object> GameModifierSelectionScreen;
    Ref<Toggle> GameModifierArmorToggle, GameModifierGreatswordToggle, GameModifierRandomUpgradeToggle,
        GameModifierMindTransferToggle;
    Ref<Object> MindTransferSliderRoot;
    Ref<Slider> GameModifierMindTransferSlider;
    Ref<Label> GameModifierMindTransferLabel;

    static void Describe(TypeOf<ChallengeConfigUI>& type);

    void Show();
    void Hide() override;
    /// First from the choice of modifiers.
    bool StepBack(const BackPress& press) override;

    void LoadLatestOrCreateChallenge();
    void CreateAndEditNewChallenge();
    void PopulateWithChallenge(std::shared_ptr<LevelEditorChallengeData> levelEditorChallengeData);
    /// Null before the first.
    const std::shared_ptr<LevelEditorChallengeData>& GetCurrentlyEditedChallenge() const
    {
        return _currentChallengeData;
    }
    /// With what has been typed so far. After every change, whoever made it.
    void SaveChallengeData();
    /// Before that, when it has to be beaten again.
    void BumpSavedVersionNumber() { ++_currentChallengeData->SavedVersionNumber; }
    void OnDeleteChallengePressed();

    // Its levels.
    void OnAddLevelButtonPressed();
    void AddLevelFileEntry(const LevelFileEntry& levelFileEntry);
    void RemoveItemAtIndex(int i);
    void MoveItemAtIndexUp(int i) { swapIndices(i, i - 1); }
    void MoveItemAtIndexDown(int i) { swapIndices(i, i + 1); }
    void SetItemDifficulty(int itemIndex, int difficultyIndex);
    void SetItemDialogueTagOverride(int itemIndex, const std::string& tagOverride);
    /// Without its objects; null when it cannot be read. Read once for as long as the panel is open.
    std::shared_ptr<const LevelEditorLevelData> GetLevel(const std::string& levelPath);

    // Its rules.
    void OnConfigureUpgradesClicked();
    void ShowGameModifierDisplay();
    void OnGameModifierUIElementsUpdated();
    void OnCloseGameModifierDialogClicked();

    // Playing it.
    void PlaytestCurrentChallenge();
    /// True when it cannot be played.
    bool ValidateChallengeAndDisplayError();
    void RefreshButtonsBasedOnChallengeBeaten();

    // In the workshop.
    void OnPublishToWorkshopPressed();
    bool HasCreatedWorkshopItem() const { return _currentChallengeData->WorkshopUploadID != 0; }
    void OnOpenInWorkshopClicked();
    void OnRemoveFromWorkshopButtonClicked();

    void OnCreated() override;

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
