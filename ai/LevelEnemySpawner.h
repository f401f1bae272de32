#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class LevelEditorAnimation;

/// Stands in a level for one enemy or ally. In a game it spawns that robot once, when it starts, as its settings say;
/// in the editor it shows a still one. Levels store the settings by their names.
class LevelEnemySpawner : public Component,
                          public IStringToggleList,
                          public IDropdownOptions,
                          public ICustomHideFields,
                          public ICharacterReference
{
public:
    /// After the zones that it may name.
    static constexpr int StartStage = 21;

    // What levels set.
    /// It comes when the level is played at that difficulty, or at any if it is shared.
    int DifficultyGroupIndex = 0;
    bool SharedAcrossDifficulties = false;
    /// Ids of the zones that wake it, with commas between them.
    std::string TriggerZones;
    /// An EnemyType, for robots that can be ridden.
    int RiderType = 0;
    bool IsAlly = false;
    bool ApplyArmor = false;
    bool IgnoreForVictoryCount = false;
    bool DisableMindTransfers = false, DisableMindTransfersIfInactive = false;
    bool DontSpawnForTwitchMode = false;
    /// Above zero it stands until its target has come that near.
    float DontMoveUntilPlayerRange = -1;
    bool OnlyTargetPlayer = false, OnlyTargetPlayerAllies = false;
    /// 0, or one more than the place of a favourite colour.
    int ColorOverride = 0;

    // What its template says.
    Ref<Object> EnemyTemplate;
    bool SupportsColorOverride = false, ColorOverrideUsesMultiplayerStyle = true;
    bool DisableInWorkshopLevels = false;

    static void Describe(TypeOf<LevelEnemySpawner>& type);

    bool IsPartOfDifficultyGroup(int difficultyGroupIndex) const
    {
        return difficultyGroupIndex == DifficultyGroupIndex || SharedAcrossDifficulties;
    }
    /// Also in what the level stores.
    void SetDifficultyGroupIndex(int value);
    /// The robot that it has spawned or shows; may be none.
    Character* GetCharacter() override { return _enemyCharacter; }
    FirstPersonMover* GetFirstPersonMover() override { return _enemyFirstPersonMover; }

    // For the level's animations: the robot holds the key of its ability.
    void StartUsingAbility();
    void StopUsingAbility();

    // For the editor's inspector.
    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string&) override { return true; }
    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override;
    bool HasDropDownForValue(const std::string& fieldName) override;
    bool ShouldHideField(const std::string& fieldName) override;

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void keep(Object& enemy);
    bool bringsOwnArmor() const;
    void refreshColorOverride();

    // In a game.
    bool shouldSpawn() const;
    void spawn();
    void spawnRider();
    bool isMovedBy(const LevelEditorAnimation* animation) const;
    void onAnimationStarted(LevelEditorAnimation* animation);
    void onAnimationStopped(LevelEditorAnimation* animation);
    void onPlayerAnimatorTookControl(FirstPersonMover* robot);
    void destroyLeftOverEnemy();

    // In the editor; see LevelEnemySpawnerEditing.cpp.
    void startEditing();
    void stopEditing();
    void createEnemyModel();
    void refreshModelVisibility();
    void refreshArmor();
    void refreshRider();
    void refreshFacing();
    void onValueUpdatedInLevelEditor(const std::string& fieldName);

    Ref<Object> _enemyTransform;
    Ref<Character> _enemyCharacter;
    Ref<FirstPersonMover> _enemyFirstPersonMover;
    int _transformAnimationCount = 0;
    bool _isHoldingUseAbilityButton = false;

    bool _isEditing = false;
    Ref<Object> _enemyModel, _rangePreviewSphere;
    Vector3 _lastPosition;
    bool _wasCustomRotationAllowedLastFrame = false;
    double _cutsomRotationRefreshTime = 0;
};

} // namespace tarnwick
