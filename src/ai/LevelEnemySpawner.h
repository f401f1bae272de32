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

/// Marks the place of one enemy or ally in a level. In a game, it spawns that robot once, at its start, according to
/// its settings. In the editor, it shows a motionless robot. Levels store the settings by name.
class LevelEnemySpawner : public Component,
                          public IStringToggleList,
                          public IDropdownOptions,
                          public ICustomHideFields,
                          public ICharacterReference
{
public:
    /// Starts after the zones that it may refer to.
    static constexpr int StartStage = 21;

    // Set by levels.
    /// The robot appears if the level is played at this difficulty, or at any difficulty if it is shared.
    int DifficultyGroupIndex = 0;
    bool SharedAcrossDifficulties = false;
    /// The ids of the zones that wake the robot, separated by commas.
    std::string TriggerZones;
    /// The EnemyType of the rider, for robots that can be ridden.
    int RiderType = 0;
    bool IsAlly = false;
    bool ApplyArmor = false;
    bool IgnoreForVictoryCount = false;
    bool DisableMindTransfers = false, DisableMindTransfersIfInactive = false;
    bool DontSpawnForTwitchMode = false;
    /// If greater than zero, the robot stands still until its target has come this near.
    float DontMoveUntilPlayerRange = -1;
    bool OnlyTargetPlayer = false, OnlyTargetPlayerAllies = false;
    /// 0 for none, otherwise the index of a favourite colour plus 1.
    int ColorOverride = 0;

    // Set by the template.
    Ref<Object> EnemyTemplate;
    bool SupportsColorOverride = false, ColorOverrideUsesMultiplayerStyle = true;
    bool DisableInWorkshopLevels = false;

    static void Describe(TypeOf<LevelEnemySpawner>& type);

    bool IsPartOfDifficultyGroup(int difficultyGroupIndex) const
    {
        return difficultyGroupIndex == DifficultyGroupIndex || SharedAcrossDifficulties;
    }
    /// Also updates the value that the level stores.
    void SetDifficultyGroupIndex(int value);
    /// The robot that it has spawned or shows in the editor. May be null.
    Character* GetCharacter() override { return _enemyCharacter; }
    FirstPersonMover* GetFirstPersonMover() override { return _enemyFirstPersonMover; }

    // For animations of the level. Makes the robot hold down its ability key.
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
