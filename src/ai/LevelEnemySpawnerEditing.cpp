/*
 * Supplies the inspector with choices for the spawner's fields and keeps a motionless model in
 * step with them. OnStarted calls startEditing, which creates the model and then registers the
 * listeners that refresh it. The refresh methods use _enemyModel and the references from keep, so
 * createEnemyModel has to run before them. OnFrame turns the model through refreshFacing, and
 * OnDestroyed ends in stopEditing.
 */
#include "ai/AIManager.h"
#include "ai/EnemyFactory.h"
#include "ai/HumanFactsManager.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/base/Text.h"
#include "engine/physics/RigidBody.h"
#include "flow/ArenaLiftManager.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// Seconds until a new model has been created and has come to rest.
constexpr double timeForModelToSettle = 0.5;
} // namespace

// --- The inspector ---

void LevelEnemySpawner::SetDifficultyGroupIndex(int value)
{
    DifficultyGroupIndex = value;
    // The class and the field are given as text, so renaming either one means changing these
    // strings too.
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->SetCustomInspectorIntValue("LevelEnemySpawner", "DifficultyGroupIndex", value);
}

std::vector<ToggleListOption> LevelEnemySpawner::GetOptions(const std::string&)
{
    return AIManager::Instance()->GetEnableAIZoneIDOptions();
}

bool LevelEnemySpawner::IsOptionSelected(const std::string& option, const std::string&)
{
    // Compares whole ids: with "12,3" the option "1" is not selected, although the text contains
    // it.
    return std::ranges::count(Split(TriggerZones, ','), option) > 0;
}

std::vector<DropdownOptionData> LevelEnemySpawner::GetDropdownOptions(const std::string& fieldName)
{
    if (fieldName == "RiderType")
        return LevelObjectsLibraryManager::Instance()->GetRaptorRiderDropdownOptions();
    if (fieldName == "ColorOverride")
        return HumanFactsManager::Instance()->GetColorDropdownOptions();
    return {};
}

bool LevelEnemySpawner::ShouldShowDropdownOptions(const std::string& fieldName)
{
    // HasDropDownForValue accepts RiderType for any template; here the list is limited to robots
    // that can be ridden.
    if (fieldName == "RiderType")
        return EnemyTemplate && EnemyTemplate->Find<RidableCharacter>();
    return HasDropDownForValue(fieldName);
}

bool LevelEnemySpawner::HasDropDownForValue(const std::string& fieldName)
{
    return fieldName == "RiderType" || (fieldName == "ColorOverride" && SupportsColorOverride);
}

bool LevelEnemySpawner::ShouldHideField(const std::string& fieldName)
{
    // The colour is hidden where the template does not support it, and the armour where the robot
    // has it anyway.
    return (fieldName == "ColorOverride" && !SupportsColorOverride) || (fieldName == "ApplyArmor" && bringsOwnArmor());
}

// Asks the template if there is one, so the answer does not depend on a model having been created.
bool LevelEnemySpawner::bringsOwnArmor() const
{
    const PreconfiguredUpgradeCollection* upgrades =
        EnemyTemplate ? EnemyTemplate->Find<PreconfiguredUpgradeCollection>() : Found<PreconfiguredUpgradeCollection>();
    return upgrades && upgrades->CheckHasUpgradeBeforeInitialized(UpgradeType::Armor);
}

// --- The motionless robot ---

void LevelEnemySpawner::startEditing()
{
    LevelEditorDifficultyManager& difficulties = *LevelEditorDifficultyManager::Instance();
    difficulties.TrackEnemySpawner(*this);
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    // A newly placed spawner joins the difficulty being edited, while a loaded one keeps its
    // stored index. This has to precede createEnemyModel: at difficulty 2, a new unshared spawner
    // still at index 0 would be hidden.
    if (placed && !placed->WasLoadedFromSaveFile())
        SetDifficultyGroupIndex(difficulties.GetCurrentDifficultyIndex());
    createEnemyModel();
    if (placed)
    {
        // Delayed, so that the visuals are refreshed when the new model is complete.
        DelegateScheduler::Instance()->Schedule(placed, &ObjectPlacedInLevel::RefreshSelectionVisuals,
                                                timeForModelToSettle);
        placed->AddValueChangedListener({this, &LevelEnemySpawner::onValueUpdatedInLevelEditor});
    }
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorCurrentDifficultyIndexChanged, this,
                            &LevelEnemySpawner::refreshModelVisibility);
    // These events are global and the handlers take no field name, so they work from the current
    // settings, whichever field was changed.
    events.AddEventListener(GlobalEvents::LevelEditorDropdownChanged, this, &LevelEnemySpawner::refreshRider);
    events.AddEventListener(GlobalEvents::LevelEditorCheckboxChanged, this, &LevelEnemySpawner::refreshArmor);
    events.Dispatch(GlobalEvents::LevelEditorEnemySpawned);
}

void LevelEnemySpawner::stopEditing()
{
    // The manager may already be gone when the editor closes.
    if (LevelEditorDifficultyManager* difficulties = LevelEditorDifficultyManager::Instance())
        difficulties->StopTrackingEnemySpawner(*this);
    DispatchEvent(GlobalEvents::LevelEditorEnemyDeleted);
}

void LevelEnemySpawner::createEnemyModel()
{
    Object& model = *EnemyFactory::Instance()->SpawnEnemy(*EnemyTemplate, {}, {});
    _enemyModel = model;
    // Makes GetCharacter return the model, and gives the refresh methods below the references they
    // need.
    keep(model);
    model.SetParent(&Self());
    const LevelEditorToolRestrictionOverride* tools = Find<LevelEditorToolRestrictionOverride>();
    const bool onlyTurns = tools && tools->AllowCustomRotation && !tools->AllowXZRotation;
    model.SetLocalPose({}, Quaternion::FromEuler({0, onlyTurns ? Self().LocalEuler().Y : 0, 0}));
    // Without its body, physics can no longer move the model away from this object.
    if (RigidBody* body = model.Find<RigidBody>())
        body->Destroy();
    // Restarts the period in which refreshFacing keeps turning the model even though the object
    // has not moved.
    _cutsomRotationRefreshTime = Time().Now;

    // The armour needs no call of its own, because refreshRider ends with refreshArmor.
    refreshColorOverride();
    refreshRider();
    refreshModelVisibility();
}

void LevelEnemySpawner::refreshModelVisibility()
{
    _enemyModel->SetActive(
        IsPartOfDifficultyGroup(LevelEditorDifficultyManager::Instance()->GetCurrentDifficultyIndex()));
}

void LevelEnemySpawner::refreshArmor()
{
    // The robot's built-in armour must stay, even though ApplyArmor may be false; otherwise the
    // code below would remove it. A rider is then left as it is, too.
    if (bringsOwnArmor())
        return;
    ArmorManager& armour = *ArmorManager::Instance();
    Character* rider = _enemyFirstPersonMover ? _enemyFirstPersonMover->GetCharacterRidingUs() : nullptr;
    // Either of the two may be null: the rider is missing on a robot that carries nobody.
    for (Character* wearer : {_enemyCharacter.Get(), rider})
        if (wearer)
            ApplyArmor ? armour.ApplyArmorTo(*wearer, false) : armour.RemoveArmorFrom(*wearer);
}

void LevelEnemySpawner::refreshRider()
{
    if (RidableCharacter* mount = _enemyModel->Find<RidableCharacter>())
        mount->SpawnRider(RiderType, IsAlly);
    // Comes after the rider has been spawned, so that the armour setting reaches the new rider as
    // well.
    refreshArmor();
}

void LevelEnemySpawner::refreshFacing()
{
    const LevelEditorToolRestrictionOverride* tools = Find<LevelEditorToolRestrictionOverride>();
    const bool isTurnedByHand = tools && tools->AllowCustomRotation;
    // Stores the new state and yields the previous one, so the frame in which custom rotation ends
    // can be recognised.
    const bool wasTurnedByHand = std::exchange(_wasCustomRotationAllowedLastFrame, isTurnedByHand);
    // With no rotation of its own, the model follows the rotation that the user gives this object.
    if (isTurnedByHand)
        _enemyModel->SetLocalRotation({});
    else if (wasTurnedByHand || Position() != _lastPosition ||
             Time().Now < _cutsomRotationRefreshTime + timeForModelToSettle)
    {
        _lastPosition = Position();
        // This object is the model's parent, so resetting it afterwards would turn the model away
        // from the lift again.
        Self().SetLocalRotation({});
        _enemyModel->SetEuler({0, YawOf(ArenaLiftManager::Instance()->GetLiftPosition() - Position()), 0});
    }
}

void LevelEnemySpawner::onValueUpdatedInLevelEditor(const std::string& fieldName)
{
    if (fieldName == "ColorOverride")
    {
        // The panel may be showing the body parts of this model.
        if (LevelEditorAnimationPanel* panel = App::Current().World.First<LevelEditorAnimationPanel>())
            panel->HideIfOpen();
        // The model is rebuilt because refreshColorOverride does nothing for 0 and so could not
        // bring back the robot's own colours.
        _enemyModel->Destroy();
        createEnemyModel();
    }
    else if (fieldName == "DontMoveUntilPlayerRange" && DontMoveUntilPlayerRange > 0)
    {
        // A sphere that still exists is used again, so changing the value repeatedly does not pile
        // up spheres.
        if (!_rangePreviewSphere)
            _rangePreviewSphere = App::Current().World.Instantiate(
                *LevelEditorObjectPlacementManager::Instance()->EnemyMoveRangePreviewTemplate, Placement(Position()));
        // The range is a radius and the scale a diameter: a range of 10 gives a scale of 20.
        _rangePreviewSphere->SetLocalScale(Vector3::One() * (2 * DontMoveUntilPlayerRange));
        _rangePreviewSphere->Find<DestroyAfterWait>()->SetWaitTime(1);
    }
}

} // namespace tarnwick
