#include "level/movers/LevelEditorElevator.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/BoxCollider.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"
#include "story/StoryModeMusicMonitor.h"

namespace tarnwick
{

void LevelEditorElevator::Describe(TypeOf<LevelEditorElevator>& type)
{
    type.Base<MovingPlatform>();
    type.Field("StartWithDoorsClosed", &LevelEditorElevator::StartWithDoorsClosed).IncludeInLevelEditor();
    type.Field("EndWithDoorsClosed", &LevelEditorElevator::EndWithDoorsClosed).IncludeInLevelEditor();
    type.Field("GoToEndIfStartSectionDisabled", &LevelEditorElevator::GoToEndIfStartSectionDisabled)
        .IncludeInLevelEditor();
    type.Field("OpenDoorsTrigger", &LevelEditorElevator::OpenDoorsTrigger).IncludeInLevelEditor();
    type.Field("BoundsCheckExpansion", &LevelEditorElevator::BoundsCheckExpansion);
    type.Field("BoundsCheckExpansionLeave", &LevelEditorElevator::BoundsCheckExpansionLeave);
}

void LevelEditorElevator::OnEnabled()
{
    MovingPlatform::OnEnabled();
    refreshDoorOpenAnimatorProps();
}

void LevelEditorElevator::OnStarted()
{
    MovingPlatform::OnStarted();
    bindToZonesInPlay(OpenDoorsTrigger);
    // If a level is loaded over several frames, its sections are determined only after its objects have started.
    if (GoToEndIfStartSectionDisabled && LevelManager::Instance()->IsSpawningCurrentLevel())
        GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LevelSpawned, this,
                                                             &LevelEditorElevator::takeFirstPlace);
    else
        takeFirstPlace();
}

void LevelEditorElevator::takeFirstPlace()
{
    const bool beginsAtEnd =
        !GameModeManager::IsInLevelEditor() && GoToEndIfStartSectionDisabled && isStartSectionHidden();
    if (beginsAtEnd)
        snapToEnd();
    if (StartWithDoorsClosed || (beginsAtEnd && EndWithDoorsClosed))
        CloseDoors();
    else
        OpenDoors();
}

bool LevelEditorElevator::isStartSectionHidden() const
{
    SectionMember* member = Find<SectionMember>();
    if (!member)
        return false;
    const std::vector<std::string> sections = member->GetSectionGUIDs();
    return sections.size() >= 2 && member->ShouldShowSection() &&
           !LevelSectionManager::Instance()->IsShown(sections[1]);
}

// --- Doors ---

void LevelEditorElevator::OpenDoors()
{
    _areDoorsOpen = true;
    refreshDoorOpenAnimatorProps();
    After(1.5, [] { DispatchEvent(GlobalEvents::LevelEditorElevatorDoorsFullyOpened); });
}

void LevelEditorElevator::CloseDoors()
{
    _areDoorsOpen = false;
    refreshDoorOpenAnimatorProps();
}

void LevelEditorElevator::tellAboutDoors(const Route& route) const
{
    if (const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && TheSession().IsServer())
        LevelObjectStateEvent::Post(route, placed->GetNetworkIndex(), _areDoorsOpen);
}

/// A zone may have opened the doors before that player came.
void LevelEditorElevator::OnEvent(ClientLoadedLevelEvent& event)
{
    if (Connection* client = event.Source())
        tellAboutDoors(*client);
}

/// During a ride, each client moves the doors by itself, and opens them at the end. This event may be older than the
/// ride. But a lift that never stops has no such end.
void LevelEditorElevator::OnEvent(LevelObjectStateEvent& event)
{
    const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    const bool opensLater = _ride != Ride::None && (StopAtStart || StopAtEnd);
    if (placed && placed->GetNetworkIndex() == event.UniqueLevelID && TheSession().IsClient() &&
        event.IsOn != _areDoorsOpen && !opensLater)
        event.IsOn ? OpenDoors() : CloseDoors();
}

void LevelEditorElevator::refreshDoorOpenAnimatorProps()
{
    if (Animator* doors = Find<Animator>())
        doors->SetBool("AreDoorsOpen", _areDoorsOpen);
}

void LevelEditorElevator::tendDoorsAtEnd()
{
    constexpr double openAfterLeaving = 2;
    if (isAnyoneInElevator())
    {
        if (!_areDoorsOpen)
            OpenDoors();
    }
    else if (_areDoorsOpen && _timeToCheckIfWeCanCloseTheDoors < 0)
        _timeToCheckIfWeCanCloseTheDoors = Time().Now + openAfterLeaving;
    else if (_areDoorsOpen && Time().Now > _timeToCheckIfWeCanCloseTheDoors)
    {
        CloseDoors();
        _timeToCheckIfWeCanCloseTheDoors = -1;
    }
}

// --- The ride ---

void LevelEditorElevator::OnPhysicsStep()
{
    MovingPlatform::OnPhysicsStep();
    if (GameModeManager::IsInLevelEditor() || IsDetached() || SceneTransitionManager::Instance()->IsDisconnecting())
        return;
    if (TheSession().IsClient())
        followRideOnClient();
    else if (isReadyToDepart())
    {
        AIManager::Instance()->ClearPlayerTeamOverrideMoveTarget();
        OverrideTimeAndStartMoving(TimeToTravel);
    }
    if (IsAtEndPosition() && !IsMoving())
        tendDoorsAtEnd();
}

bool LevelEditorElevator::isAtStart() const { return !IsAtEndPosition() && !IsMoving() && isCloserToStart(); }

bool LevelEditorElevator::isReadyToDepart() const { return isAtStart() && areAllPlayersInElevator(); }

bool LevelEditorElevator::IsWaitingForOthersThan(const Character& robot) const
{
    return isAtStart() && isInside(robot, BoundsCheckExpansion) && !areAllPlayersInElevator();
}

void LevelEditorElevator::followRideOnClient()
{
    const Ride before = _ride;
    _ride = IsMoving() ? Ride::UnderWay : isReadyToDepart() ? Ride::Expected : Ride::None;
    if (before == Ride::None && _ride != Ride::None)
        onMovingStarted();
    else if (before == Ride::UnderWay && _ride == Ride::None && (IsAtStartPosition() || IsAtEndPosition()))
        onArrivedAtStartOrEnd();
    else if (before == Ride::Expected && _ride == Ride::None)
        OpenDoors(); // somebody had stepped out before the server saw all of them inside
}

void LevelEditorElevator::onMovingStarted()
{
    CloseDoors();
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->UpgradeRoomMusic);
}

/// Also at the start: somebody has called it, and waits there.
void LevelEditorElevator::onArrivedAtStartOrEnd()
{
    OpenDoors();
    StoryModeMusicMonitor::Instance()->PlayChapter3NonElevatorMusic();
}

/// Uses the cabin's own axes. The world-aligned box of a rotated cabin would extend beyond its doors.
bool LevelEditorElevator::isInside(const Character& robot, float expansion) const
{
    const BoxCollider& room = *Find<BoxCollider>();
    Bounds box = Bounds::Around({}, Scale(room.Size(), Self().WorldScale()));
    box.Grow(expansion / 2);
    return box.Contains(Self().DirectionToLocal(robot.Position() - Self().PointToWorld(room.Centre())));
}

bool LevelEditorElevator::areAllPlayersInElevator() const
{
    const auto robots = CharacterTracker::Instance()->GetAllPlayersAndAllies();
    return !robots.empty() &&
           std::ranges::all_of(robots, [&](const Character* robot) { return isInside(*robot, BoundsCheckExpansion); });
}

bool LevelEditorElevator::isAnyoneInElevator() const
{
    return std::ranges::any_of(CharacterTracker::Instance()->GetAllPlayersAndAllies(),
                               [&](const Character* robot) { return isInside(*robot, BoundsCheckExpansionLeave); });
}

// --- Zones ---

void LevelEditorElevator::ActivateFromTrigger(const std::string& zoneID)
{
    if (!listsZone(OpenDoorsTrigger, zoneID))
        return MovingPlatform::ActivateFromTrigger(zoneID);
    // A client leaves out what an animation has called while its game stood still.
    if (!std::exchange(_areDoorsOpen, true))
        tellAboutDoors(GlobalTargets::AllClients);
    OpenDoors();
    CutSceneManager::Instance()->SetLastObjectOpenedFromTrigger(Self());
}

bool LevelEditorElevator::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    return fieldName == "OpenDoorsTrigger" ? listsZone(OpenDoorsTrigger, option)
                                           : MovingPlatform::IsOptionSelected(option, fieldName);
}

} // namespace tarnwick
