#include "match/MultiplayerSpectateManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/MatchLeader.h"
#include "net/schema/ArmourEvents.h"
#include "presentation/photo/FlyingCameraController.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "ui/GameUIRoot.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
// Ids of the player's actions in data/input.
constexpr int walkForwards = 0, walkSideways = 1, attack = 2, secondAttack = 3, jump = 4;

bool isListShown()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels && panels->MultiplayerPlayerList->IsVisible();
}

/// Returns the local player's robot; null if it is not alive.
Character* livingPlayer()
{
    Character* player = CharacterTracker::Instance()->GetPlayer();
    return player && player->IsAlive() ? player : nullptr;
}
} // namespace

void MultiplayerSpectateManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterAdded, this, &MultiplayerSpectateManager::onCharacterAdded);
    events.AddEventListener(GlobalEvents::ClientGainedControlOfCharacter, this,
                            &MultiplayerSpectateManager::onControlGained);
    events.AddEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                            &MultiplayerSpectateManager::onPlayersChanged);
    events.AddEventListener(GlobalEvents::MultiplayerKillEventReceived, this,
                            &MultiplayerSpectateManager::onKillReceived);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &MultiplayerSpectateManager::onCharacterKilled);
}

FlyingCameraController& MultiplayerSpectateManager::GetCameraController()
{
    if (!_cameraController)
        _cameraController = PhotoManager::Instance()->GetCameraController();
    return *_cameraController;
}

// --- Starting and ending ---

void MultiplayerSpectateManager::EnterSpectatorMode()
{
    if (_isInMultiplayerSpectatorMode)
        return;
    if (GameUIRoot* panels = GameUIRoot::Instance(); panels && !SettingsManager::Instance()->ShouldHideGameUI())
    {
        panels->CurrentlySpectatingUI->Show();
        if (GameModeManager::ShouldShowPlayerListInSpectateMode())
            panels->MultiplayerPlayerList->Show();
    }
    takeCameraToRig();
    DispatchEvent(GlobalEvents::DestroyTemporaryPlayerCameras);
    _isInMultiplayerSpectatorMode = true;
    spectatePlayer(std::exchange(_lastKillerPlayFabID, {}), SpectateTransitionType::None);
}

void MultiplayerSpectateManager::takeCameraToRig()
{
    Camera* camera = Camera::Main();
    if (!camera)
        camera = App::Current()
                     .World.Instantiate(*PlayerCameraManager::Instance()->DefaultGameCameraTemplate)
                     .Find<Camera>();
    if (camera->Self().Parent() == &GetCameraController().Self())
        return;
    GetCameraController().DestroyParentedCamera();
    GetCameraController().ReparentCameraToController(*camera);
}

void MultiplayerSpectateManager::ExitSpectatorMode()
{
    Character* player = livingPlayer();
    if (!_isInMultiplayerSpectatorMode)
    {
        if (player && _cameraController && !player->IsCameraChildOf(_cameraController->Self()))
            _cameraController->DestroyParentedCamera();
        return;
    }
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->CurrentlySpectatingUI->Hide();
    _currentlySpectatingPlayFabID.clear();
    _fallingPlayFabID.clear();
    _cameraInTransfer = nullptr;
    _isInMultiplayerSpectatorMode = false;
    const Camera* last = Camera::Main();
    const Vector3 position = last ? last->Position() : Vector3();
    const Vector3 angles = last ? last->Self().Euler() : Vector3();
    for (FirstPersonMover* other : CharacterTracker::Instance()->GetAllPlayers())
        if (other != player && other->IsAlive())
            other->SetPlayerCameraEnabled(false);

    FlyingCameraController& rig = GetCameraController();
    rig.SetIsMovementDisabled(true);
    if (player)
    {
        if (!player->IsCameraChildOf(rig.Self()))
            rig.DestroyParentedCamera();
        rig.SetCameraReference(nullptr);
        player->MovePlayerCameraBack(0);
        player->SetPlayerCameraEnabled(true);
        rig.Self().SetActive(false);
    }
    else
    {
        rig.Self().SetActive(true);
        rig.SetCameraEnabled();
        takeCameraToRig();
        rig.Self().SetPosition(position);
        rig.Self().SetEuler(angles);
    }
    DispatchEvent(GlobalEvents::SpectateModePaused);
}

// --- The watched player ---

void MultiplayerSpectateManager::SpectatePlayerIfNotNull(const std::string& playFabIdToSpectate)
{
    if (!playFabIdToSpectate.empty())
        spectatePlayer(playFabIdToSpectate, SpectateTransitionType::None);
}

void MultiplayerSpectateManager::spectatePlayer(const std::string& nextPlayFabIDToSpectate,
                                                SpectateTransitionType transitionType)
{
    if (!_isInMultiplayerSpectatorMode)
        return;
    const CharacterTracker& robots = *CharacterTracker::Instance();
    Camera* before = Camera::Main();
    Character* player = robots.TryGetLivingCharacterWithPlayFabID(nextPlayFabIDToSpectate);
    if (!player && before)
    {
        player = robots.GetNearestAliveMultiplayerPlayer(before->Self());
        transitionType = SpectateTransitionType::Nearest;
    }
    SpectateTransitionInfo change{transitionType, {}};
    if (player)
    {
        seeThrough(*player, before, change);
        return announce(change);
    }
    // The watched player's id stays, because the keys and the list continue from there.
    flyFrom(before);
    announce({});
}

void MultiplayerSpectateManager::seeThrough(Character& player, Camera* before, SpectateTransitionInfo& change)
{
    _currentlySpectatingPlayFabID = change.NextPlayFabID = player.GetPlayFabID();
    Camera* his = player.GetPlayerCamera();
    if (before && before == his)
        return; // the camera is already there or on its way
    if (before)
        before->Self().SetActive(false);
    if (_cameraController)
        _cameraController->Self().SetActive(false);
    _cameraInTransfer = nullptr;
    player.MovePlayerCameraBack(0); // an earlier camera movement may have been interrupted
    if (auto* robot = dynamic_cast<FirstPersonMover*>(&player))
        robot->SetCameraHolderEnabled(true);
    player.SetPlayerCameraEnabled(true);
    PlayerCameraMover* mover = player.GetCameraMover();
    const PlayerCameraMover* from = before ? before->Find<PlayerCameraMover>() : Found<PlayerCameraMover>();
    if (!his || !mover || !from || !from->CameraRoot)
        return;
    _cameraInTransfer = mover;
    mover->FlyFrom(*from, Callback<>(*this,
                                     [this, mover = Ref(mover)]
                                     {
                                         if (_cameraInTransfer == mover)
                                             _cameraInTransfer = nullptr;
                                     }));
}

void MultiplayerSpectateManager::flyFrom(const Camera* before)
{
    FlyingCameraController& rig = GetCameraController();
    _cameraInTransfer = nullptr;
    if (before && before->Self().Parent() != &rig.Self())
    {
        rig.MatchTransform(before->Self());
        before->Self().SetActive(false);
    }
    rig.Self().SetActive(true);
    rig.SetCameraEnabled();
    rig.SetIsMovementDisabled(false);
}

void MultiplayerSpectateManager::switchToFreeFlySpectate()
{
    if (_cameraController && _cameraController->Self().IsActive())
        return;
    _currentlySpectatingPlayFabID.clear();
    flyFrom(Camera::Main());
    announce({});
}

void MultiplayerSpectateManager::announce(const SpectateTransitionInfo& change)
{
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::CurrentlySpectatingPlayerChanged, change);
}

// --- Events of the match ---

void MultiplayerSpectateManager::onCharacterAdded(Character* character)
{
    if (!character->IsMainPlayer())
        return;
    _ourPlayFabID = character->GetPlayFabID();
    ExitSpectatorMode();
}

/// On a client, a robot exists before the player controls it.
void MultiplayerSpectateManager::onControlGained()
{
    if (Character* player = livingPlayer())
        onCharacterAdded(player);
}

void MultiplayerSpectateManager::onKillReceived(MultiplayerKillEvent* killEvent)
{
    const std::string &victim = killEvent->VictimPlayFabID, &killer = killEvent->KillerPlayFabID;
    if (victim.empty())
        return;
    const bool isWatched = victim == _currentlySpectatingPlayFabID;
    if (!killer.empty() && (victim == _ourPlayFabID || isWatched))
        _lastKillerPlayFabID = killer;
    if (!isWatched || victim == _ourPlayFabID)
        return;
    const CharacterTracker& robots = *CharacterTracker::Instance();
    if (killer != victim && robots.TryGetLivingCharacterWithPlayFabID(killer))
        spectatePlayer(killer, SpectateTransitionType::None);
    else if (robots.TryGetLivingCharacterWithPlayFabID(victim))
        _fallingPlayFabID = victim; // the report has arrived before the robot falls here
    else
        spectatePlayer(bestLivingPlayer(), SpectateTransitionType::None);
}

void MultiplayerSpectateManager::onCharacterKilled(Character* character)
{
    if (!_isInMultiplayerSpectatorMode || !character->IsPlayer())
        return;
    if (GameModeManager::ShouldTrackMultiplayerKills())
    {
        if (character->GetPlayFabID() != _fallingPlayFabID)
            return;
        _fallingPlayFabID.clear();
        if (character->GetPlayFabID() == _currentlySpectatingPlayFabID)
            spectatePlayer(bestLivingPlayer(), SpectateTransitionType::None);
        return;
    }
    // In these modes no kill events arrive, so the view would stay with the wreck.
    if (character->IsBeingSpectated() || (_cameraController && character->IsCameraChildOf(_cameraController->Self())))
        spectatePlayer({}, SpectateTransitionType::None);
}

/// Returns the first living player in the list. Returns an empty id if the list is hidden.
std::string MultiplayerSpectateManager::bestLivingPlayer() const
{
    if (!isListShown())
        return {};
    const MultiplayerPlayerList& list = *GameUIRoot::Instance()->MultiplayerPlayerList;
    for (int row = 0; row < list.GetNumAlivePlayers(); ++row)
        if (std::string id = list.GetPlayerAt(row);
            CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(id))
            return id;
    return {};
}

void MultiplayerSpectateManager::onPlayersChanged()
{
    if (!_currentlySpectatingPlayFabID.empty())
        spectatePlayer(_currentlySpectatingPlayFabID, SpectateTransitionType::None);
}

// --- Administrators ---

void MultiplayerSpectateManager::StartSpectatingForAdmin(const std::string& playfabID)
{
    _spectatingAdminPlayfabIDs.push_back(playfabID);
    if (Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playfabID))
        robot->Kill(nullptr, DamageSourceType::VozadizaraGrenade, -1);
}

bool MultiplayerSpectateManager::IsSpectatingAdmin(const std::string& playFabID) const
{
    return std::ranges::count(_spectatingAdminPlayfabIDs, playFabID) > 0;
}

// --- Keys ---

void MultiplayerSpectateManager::OnFrame()
{
    if (!_isInMultiplayerSpectatorMode)
        return;
    if (GameUIRoot* panels = GameUIRoot::Instance())
    {
        // Players can hide and show the HUD while they watch.
        const MatchLeader* match = MatchLeader::Instance();
        const bool isHidden = SettingsManager::Instance()->ShouldHideGameUI();
        if (isHidden && panels->CurrentlySpectatingUI->IsOpen())
            panels->CurrentlySpectatingUI->Hide();
        else if (!isHidden && !panels->CurrentlySpectatingUI->IsOpen() && !(match && match->IsMatchOver()))
        {
            panels->CurrentlySpectatingUI->Show();
            onPlayersChanged(); // tells it the name
        }
    }
    if (!Camera::Main())
    {
        // The watched robot has been removed together with its camera.
        GetCameraController().Self().SetActive(true);
        GetCameraController().SetCameraEnabled();
        spectatePlayer({}, SpectateTransitionType::None);
    }
    const bool isOnItsWay = _cameraInTransfer && _cameraInTransfer->Self().IsActive();
    if (!isOnItsWay && !InputManager::Instance()->IsCursorEnabled() &&
        !MultiplayerMatchManager::Instance()->IsMatchOver())
        readKeys();
}

void MultiplayerSpectateManager::readKeys()
{
    if (readThumbs() || (isListShown() && readListKeys()))
        return;
    const Input& input = App::Current().Get<Input>();
    const InputPlayer& player = App::Current().Get<Input>().Player();
    const bool isFollowing = !_currentlySpectatingPlayFabID.empty();
    if ((!isFollowing || !isListShown()) && (player.WentDown(attack) || player.WentDown(secondAttack)))
        return spectatePlayer({}, SpectateTransitionType::None);
    const auto isHeld = [&](Key key) { return input.IsHeld(key); };
    // The arrow keys also mean walking, but while the list is visible they select a player.
    if (isListShown() && std::ranges::any_of(std::array{Key::Up, Key::Down, Key::Left, Key::Right}, isHeld))
        return;
    if (player.Axis(walkForwards) != 0 || player.Axis(walkSideways) != 0 ||
        std::ranges::any_of(KeysToTriggerFreeFlyMode, [&](Key key) { return input.WentDown(input.InPlaceOf(key)); }))
        switchToFreeFlySpectate();
}

/// The attack buttons mean "next" and "previous" for a spectator.
bool MultiplayerSpectateManager::readThumbs()
{
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    if (!thumbs)
        return false;
    const bool wantsNext = thumbs->isAttack == ButtonState::Pressed;
    if (wantsNext || thumbs->IsTAttack == ButtonState::Pressed)
    {
        spectatePlayer(beside(_currentlySpectatingPlayFabID, wantsNext),
                       wantsNext ? SpectateTransitionType::Next : SpectateTransitionType::Previous);
        return true;
    }
    if (thumbs->Pushed() == Vector2())
        return false;
    switchToFreeFlySpectate();
    return true;
}

/// Returns the next or previous player. Also works without the list, which some modes never show. Returns an empty id
/// if nobody is being watched.
std::string MultiplayerSpectateManager::beside(const std::string& watched, bool isNext) const
{
    if (watched.empty())
        return {};
    if (isListShown())
    {
        const MultiplayerPlayerList& list = *GameUIRoot::Instance()->MultiplayerPlayerList;
        return isNext ? list.GetNextAlivePlayer(watched) : list.GetPreviousAlivePlayer(watched);
    }
    std::vector<std::string> living;
    for (const FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        if (player->IsAlive() && !player->GetPlayFabID().empty())
            living.push_back(player->GetPlayFabID());
    if (living.empty())
        return {};
    std::ranges::sort(living);
    if (!isNext)
        std::ranges::reverse(living);
    const auto after =
        std::ranges::find_if(living, [&](const std::string& id) { return isNext ? id > watched : id < watched; });
    return after == living.end() ? living.front() : *after;
}

bool MultiplayerSpectateManager::readListKeys()
{
    using enum SpectateTransitionType;
    const Input& input = App::Current().Get<Input>();
    const InputPlayer& player = App::Current().Get<Input>().Player();
    const MultiplayerPlayerList& list = *GameUIRoot::Instance()->MultiplayerPlayerList;
    const auto watch = [this](const std::string& playFabID, SpectateTransitionType type)
    {
        if (!playFabID.empty())
            spectatePlayer(playFabID, type);
        return !playFabID.empty();
    };
    const std::string& watched = _currentlySpectatingPlayFabID;
    if (!watched.empty())
    {
        const bool wantsNext = input.WentDown(Key::Down) || input.WentDown(Key::Right) || player.WentDown(attack) ||
                               (player.WentDown(jump) && input.IsControllerActive());
        if (wantsNext && watch(list.GetNextAlivePlayer(watched), Next))
            return true;
        const bool wantsPrevious =
            input.WentDown(Key::Up) || input.WentDown(Key::Left) || player.WentDown(secondAttack);
        if (wantsPrevious && watch(list.GetPreviousAlivePlayer(watched), Previous))
            return true;
    }
    else if (input.WentDown(Key::Up) || input.WentDown(Key::Down))
    {
        watch(input.WentDown(Key::Up) ? list.GetBottomAlivePlayer() : list.GetTopAlivePlayer(), None);
        return true;
    }
    for (const auto& [key, index] : KeyCodesToArrayIndices)
        if (input.WentDown(input.InPlaceOf(key)))
            return watch(list.GetPlayerAt(index), None);
    return false;
}

} // namespace tarnwick
