#include "match/MultiplayerSpawnPoint.h"
#include "combat/weapons/WeaponManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/session/Session.h"
#include "level/sections/SectionMember.h"
#include "match/AntiSpawnCampSphere.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/ConstructionProps.h"

namespace tarnwick
{

namespace
{
/// The enabled stations of one App.
struct EnabledStations
{
    std::vector<MultiplayerSpawnPoint*> List;
};
std::vector<MultiplayerSpawnPoint*>& enabledStations() { return App::Current().Kept<EnabledStations>().List; }

bool hasBodyToBuild(const FirstPersonMover* robot)
{
    return robot && robot->IsAttachedAndAlive() && robot->HasCharacterModel();
}

void equipForStart(FirstPersonMover& robot)
{
    robot.SetEquippedWeaponType(WeaponType::None, true);
    for (WeaponType type : {WeaponType::Sword, WeaponType::Bow, WeaponType::Hammer, WeaponType::Spear})
        if (robot.HasWeapon(type))
            return robot.SetEquippedWeaponType(type, true);
}

/// Returns null if the model has no spine.
ConstructionProps* putOn(const ConstructionProps& props, CharacterModel& model)
{
    if (!model.SpineTransform || model.SpineTransform->ChildCount() == 0)
        return nullptr;
    if (const Object* before = model.ConstructionProps)
        if (ConstructionProps* earlier = before->Find<ConstructionProps>())
            earlier->RestoreLegsAnimator(), earlier->RestoreUpperAnimator(); // otherwise the new props would keep the
                                                                             // animators of the old ones forever
    model.DestroyConstructionProps();
    Object& worn = App::Current().World.Instantiate(props.Self(), Placement(model.SpineTransform->Child(0)));
    model.ConstructionProps = worn;
    return worn.Find<ConstructionProps>();
}
} // namespace

void MultiplayerSpawnPoint::Describe(TypeOf<MultiplayerSpawnPoint>& type)
{
    using T = MultiplayerSpawnPoint;
    type.Field("SpawnLocation", &T::SpawnLocation);
    type.Field("ScreenAnimator", &T::ScreenAnimator);
    type.Field("AntiSpawnSphere", &T::AntiSpawnSphere);
    type.Field("AntiCampingRepulseVFXTemplate", &T::AntiCampingRepulseVFXTemplate);
    type.Field("WaitBeforeDisablingSpawnCampSphere", &T::WaitBeforeDisablingSpawnCampSphere).AtLeast(0);
    type.Field("ConstructionProps", &T::ConstructionProps);
    type.Field("TimeBetweenVFXEvents", &T::TimeBetweenVFXEvents);
}

const std::vector<MultiplayerSpawnPoint*>& MultiplayerSpawnPoint::multiplayerSpawnPoints() { return enabledStations(); }

void MultiplayerSpawnPoint::OnEnabled()
{
    enabledStations().push_back(this);
    if (IsAttached() && State() && State()->IsShowingUpgradeScreen)
        onScreenChanged();
}

void MultiplayerSpawnPoint::OnDisabled() { std::erase(enabledStations(), this); }

void MultiplayerSpawnPoint::Attached()
{
    State()->Transform.Bind(&Self());
    const SectionMember* member = Find<SectionMember>();
    if (IsOwner() && member && !member->Sections.empty())
        State()->SectionID = member->Sections;
    State()->IsShowingUpgradeScreen.AddCallback(this, &MultiplayerSpawnPoint::onScreenChanged);
    State()->IsAntiCampingSphereActive.AddCallback(this, &MultiplayerSpawnPoint::onSphereChanged);
    State()->IsAntiCampingSphereVisible.AddCallback(this, &MultiplayerSpawnPoint::onSphereChanged);
    State()->IsHidden.AddCallback(this, &MultiplayerSpawnPoint::onHiddenChanged);
    State()->SectionID.AddCallback(this, &MultiplayerSpawnPoint::onSectionChanged);
}

// --- Reacting to its state ---

void MultiplayerSpawnPoint::playOnScreen(const char* state)
{
    if (ScreenAnimator)
        ScreenAnimator->Play(state);
}

void MultiplayerSpawnPoint::onScreenChanged()
{
    if (!State()->IsShowingUpgradeScreen)
        return playOnScreen("Close");
    playOnScreen("Open");
    DispatchEvent(GlobalEvents::MultiplayerUpgradeScreenOpened);
}

void MultiplayerSpawnPoint::onSphereChanged()
{
    if (IsDetached() || !AntiSpawnSphere)
        return;
    AntiSpawnSphere->Self().SetActive(State()->IsAntiCampingSphereActive);
    AntiSpawnSphere->SetVisible(State()->IsAntiCampingSphereVisible);
}

void MultiplayerSpawnPoint::onHiddenChanged()
{
    if (State()->IsHidden)
        playOnScreen("Hide");
}

void MultiplayerSpawnPoint::onSectionChanged()
{
    SectionMember* member = Find<SectionMember>();
    (member ? *member : Self().Add<SectionMember>()).SetSectionIDs(State()->SectionID);
}

// --- On the server ---

void MultiplayerSpawnPoint::SetCurrentlySpawningTeamIndex(int teamIndex)
{
    _serverCurrentlySpawningTeamIndex = teamIndex;
    ++_spawn;
}

bool MultiplayerSpawnPoint::IsCurrentlySpawningTeamIndex(int teamIndex) const
{
    return _serverCurrentlySpawningTeamIndex != -1 && _serverCurrentlySpawningTeamIndex == teamIndex;
}

bool MultiplayerSpawnPoint::CanSpawnPlayerWithTeam(int teamIndex) const
{
    return !IsDetached() && _serverCurrentlySpawningTeamIndex < 0 &&
           (State()->TeamIndex == -1 || State()->TeamIndex == teamIndex);
}

bool MultiplayerSpawnPoint::ShouldBeImmuneToSpawnCampShield(const Character& character) const
{
    if (character.IsDetached())
        return false;
    const Connection* player = character.GetControllerConnectionServer();
    const MultiplayerPlayerInfoState* info =
        player ? MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(*player) : nullptr;
    return info && !info->IsDetached() && IsCurrentlySpawningTeamIndex(info->State()->TeamIndex);
}

void MultiplayerSpawnPoint::WaitThenDisableAntiSpawnCampSphere()
{
    // If the player disconnected, the station may already have been freed and may be serving someone else.
    After(WaitBeforeDisablingSpawnCampSphere,
          [this, spawn = _spawn]
          {
              if (spawn == _spawn)
                  DisableSpawnCampSphereServer();
          });
}

void MultiplayerSpawnPoint::DisableSpawnCampSphereServer()
{
    if (IsDetached())
        return;
    State()->IsAntiCampingSphereActive = false;
    State()->IsAntiCampingSphereVisible = false;
    _serverCurrentlySpawningTeamIndex = -1;
}

void MultiplayerSpawnPoint::CloseScreenDueToDisconnectServer()
{
    if (IsDetached())
        return;
    State()->IsShowingUpgradeScreen = false;
    playOnScreen("Close");
}

void MultiplayerSpawnPoint::CreateVFXEvent(const Vector3& position, const Vector3& repulseDirection)
{
    const double now = Time().Now;
    if (IsDetached() || (_timeOfLastVFXEvent && now - *_timeOfLastVFXEvent < TimeBetweenVFXEvents))
        return;
    _timeOfLastVFXEvent = now;
    AntiSpawnCampRepulsionEvent::Post(&Net(), position, repulseDirection);
}

void MultiplayerSpawnPoint::OnEvent(AntiSpawnCampRepulsionEvent& event)
{
    const Vector3 place = event.VFXPosition, push = event.VFXForwardDirection;
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->ForcefieldRepulse, place);
    if (AntiCampingRepulseVFXTemplate)
        App::Current().World.Instantiate(*AntiCampingRepulseVFXTemplate, Placement(place, Quaternion::Look(-push)));
}

// --- Assembling a robot ---

void MultiplayerSpawnPoint::PlayConstructionSequenceForPlayer(FirstPersonMover& player)
{
    const bool isIdle = ScreenAnimator && ScreenAnimator->IsIn("Base Layer.Idle");
    if (isIdle)
        playOnScreen("Constructing");
    player.DisableMainPlayerInput();
    WaitThenEnableRestorePlayer(player, isIdle ? 0.5f : 1);
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->ActivateClone);
}

void MultiplayerSpawnPoint::ShowBuilt(FirstPersonMover& player)
{
    player.GetCharacterModel()->ShowAllHiddenBodyPartsAndArmor();
    equipForStart(player);
}

void MultiplayerSpawnPoint::WaitThenEnableRestorePlayer(FirstPersonMover& player, float timeToWaitBeforeSpawningPlayer)
{
    Start(construct(player, timeToWaitBeforeSpawningPlayer));
}

Routine MultiplayerSpawnPoint::construct(Ref<FirstPersonMover> player, float wait)
{
    co_await Seconds(wait);
    if (!hasBodyToBuild(player))
        co_return;
    CharacterModel& model = *player->GetCharacterModel();
    ShowBuilt(*player);
    model.SetUpperAnimator(WeaponManager::Instance()->GetDefaultUpperBodyAnimator());
    const Ref<tarnwick::ConstructionProps> props = ConstructionProps ? putOn(*ConstructionProps, model) : nullptr;
    if (props)
    {
        props->OverrideAnimationControllers(*player);
        model.PlayUpper(props->ConstructionAnimationName);
        model.PlayLegs(props->ConstructionAnimationName);
        player->PlayCameraAnimation(props->ConstructionAnimationName);
    }

    co_await Seconds(3);
    if (props && hasBodyToBuild(player))
    {
        props->RestoreLegsAnimator();
        props->RestoreUpperAnimator();
    }
    if (props)
        props->Self().Destroy();
    if (!hasBodyToBuild(player))
        co_return;
    if (player->HasLocalControl())
        player->EnableMainPlayerInput(false);
    if (const Session& session = TheSession(); session.IsServer() && !session.IsSinglePlayer())
        player->GetState()->HasConstructionFinished = true;
}

// --- Animation clips ---

void MultiplayerSpawnPointAnimator::Describe(TypeOf<MultiplayerSpawnPointAnimator>& type)
{
    type.Method("HideModel", &MultiplayerSpawnPointAnimator::HideModel).ClipsMayCall();
}

} // namespace tarnwick
