/*
 * Runs an upgrade drop from its fall to its removal. The owner steps it from falling to available,
 * to contested while several players stand in the area, and to the upgrade once one player has
 * completed the countdown; a laser area can make it explode instead. Status, countdown start and
 * target player are kept in the shared state. A status callback rebuilds the look, and on clients
 * OnFrame derives countdown, arm and beam from that state. SetUpgrades must supply the
 * description, because the look is postponed until it is known. Both endings go through
 * destroyAfterWait.
 */
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "ai/CharacterTracker.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDropRobotStationLaserTarget.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

using Status = UpgradeDropRobotStationStatus;

namespace
{
// Names of speech clips contain no spaces, so a description like "Fire Sword" is looked up as
// "FireSword".
std::string inOneWord(const std::string& description) { return Replace(description, " ", ""); }
bool isAnyoneSpeaking() { return SpeechAudioManager::Instance()->IsAnyoneSpeaking(); }
} // namespace

// --- Texts and laser target ---

void UpgradeDropRobotStationBeamText::Describe(TypeOf<UpgradeDropRobotStationBeamText>& type)
{
    using T = UpgradeDropRobotStationBeamText;
    type.Field("Label", &T::Label);
    type.Field("CountDownNumberRepetitions", &T::CountDownNumberRepetitions);
    type.Field("CountdownSpaceText", &T::CountdownSpaceText);
}

void UpgradeDropRobotStationBeamText::SetText(const std::string& labelText) { Label->Text = labelText; }
void UpgradeDropRobotStationBeamText::SetColor(const Colour& color) { Label->Tint = color; }

// Repeats the number along the beam: 3 with three repetitions and a space text of " / " gives "3 /
// 3 / 3". A count of zero or less leaves the label empty.
void UpgradeDropRobotStationBeamText::SetCountDownNumber(int count)
{
    Label->Text.clear();
    for (int i = 0; count >= 1 && i < CountDownNumberRepetitions; ++i)
        Label->Text += (i > 0 ? CountdownSpaceText : "") + std::to_string(count);
}

void UpgradeDropRobotStationBeamText::OnLateFrame()
{
    // The label shows just while its forward axis points away from the camera, so nobody sees the
    // text mirrored from the other side. Without a main camera it keeps its last state.
    if (const Camera* camera = Camera::Main())
        Label->SetEnabled(Dot(Self().Forward(), Position() - camera->Position()) > 0);
}

void UpgradeDropRobotStationLaserTarget::Describe(TypeOf<UpgradeDropRobotStationLaserTarget>& type)
{
    type.Field("ParentStation", &UpgradeDropRobotStationLaserTarget::ParentStation);
}

void UpgradeDropRobotStationLaserTarget::OnLaserExplosion()
{
    // A blast can land after the station has gone or has lost its state, so both are checked
    // first.
    if (ParentStation && !ParentStation->IsDetached())
        ParentStation->OnAutoLaserExplodedThis();
}

// --- Creation and state ---

void UpgradeDropRobotStation::Describe(TypeOf<UpgradeDropRobotStation>& type)
{
    using T = UpgradeDropRobotStation;
    type.Field("TimeToFallFromSky", &T::TimeToFallFromSky);
    type.Field("TimeToClaimUpgrade", &T::TimeToClaimUpgrade);
    type.Field("TimeToClaimFinalUpgrade", &T::TimeToClaimFinalUpgrade);
    type.Field("TimeToWaitAfterUpgradingToDestroy", &T::TimeToWaitAfterUpgradingToDestroy);
    type.Field("TimeBeforeCreditingUpgrade", &T::TimeBeforeCreditingUpgrade);
    type.Field("WeldingTimeToLive", &T::WeldingTimeToLive);
    type.Field("DropAreaRadius", &T::DropAreaRadius);
    type.Field("FallingRoot", &T::FallingRoot);
    type.Field("OutlineRenderers", &T::OutlineRenderers);
    type.Field("RobotBoxRenderers", &T::RobotBoxRenderers);
    type.Field("CountdownLights", &T::CountdownLights);
    type.Field("OutlinePosts", &T::OutlinePosts);
    type.Field("Beacon", &T::Beacon);
    type.Field("LaserTarget", &T::LaserTarget);
    type.Field("PointLight", &T::PointLight);
    type.Field("IconParent", &T::IconParent);
    type.Field("WeldingBeam", &T::WeldingBeam);
    type.Field("ArmInner", &T::ArmInner);
    type.Field("BeamTextLabels", &T::BeamTextLabels);
    type.Field("LightColor_Common", &T::LightColor_Common);
    type.Field("LightColor_Rare", &T::LightColor_Rare);
    type.Field("LightColor_Contested", &T::LightColor_Contested);
    type.Field("BeamTextColor_Common", &T::BeamTextColor_Common);
    type.Field("BeamTextColor_Rare", &T::BeamTextColor_Rare);
    type.Field("BeamTextColor_Contested", &T::BeamTextColor_Contested);
    type.Field("BeaconAvailableMaterial", &T::BeaconAvailableMaterial);
    type.Field("BeaconNonPowerAvailableMaterial", &T::BeaconNonPowerAvailableMaterial);
    type.Field("BeaconContestedMaterial", &T::BeaconContestedMaterial);
    type.Field("SidesAvailableMaterial_Rare", &T::SidesAvailableMaterial_Rare);
    type.Field("SidesAvailableMaterial_Common", &T::SidesAvailableMaterial_Common);
    type.Field("SidesContestedMaterial", &T::SidesContestedMaterial);
    type.Field("RobotMaterial_Common", &T::RobotMaterial_Common);
    type.Field("RobotMaterial_Rare", &T::RobotMaterial_Rare);
    type.Field("RobotMaterial_Contested", &T::RobotMaterial_Contested);
    // Clips find the method by this name, so renaming it here breaks the animation that calls it.
    type.Method("CreateWeldingEffect", &T::CreateWeldingEffect).ClipsMayCall();
}

void UpgradeDropRobotStation::OnCreated()
{
    _animator = Find<Animator>();
    WeldingBeam->SetActive(false);
}

void UpgradeDropRobotStation::Attached()
{
    // Every peer notes this, but just the owner uses it, to end the fall in SimulateOwner.
    _timeStartedFalling = TimeManager::GetTavrinServerTime();
    if (IsOwner())
        setStatus(Status::Falling);
    State()->Status.AddCallback(this, &UpgradeDropRobotStation::refreshPresentation);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::UILanguageChanged, this,
                                                     &UpgradeDropRobotStation::showDescription);
    switchCountdownLights(0);
}

// The complete list stays on the peer that calls this, and the server code below reads it there.
// Other peers get just the description and the two flags, so their presentation must manage with
// those.
void UpgradeDropRobotStation::SetUpgrades(const UpgradeTypeAndLevelList& upgradeList)
{
    _upgradeList = upgradeList;
    State()->UpgradeDescriptionText = upgradeList.Description;
    State()->IsPowerUpgrade = upgradeList.IsPowerUpgrade;
    State()->IsFinalUpgrade = upgradeList.IsFinalUpgrade;
}

bool UpgradeDropRobotStation::IsStatus(Status status) const
{
    // A detached station has no status at all: the answer is false for each value, and the state
    // is not touched.
    return !IsDetached() && State()->Status.As<Status>() == status;
}

// Seconds since the start stored in the state, or -1 if none is running. A start of zero or less
// means none, so both a fresh state and the -1 written on a reset count as stopped. A start of 100
// at server time 103.5 gives 3.5.
float UpgradeDropRobotStation::getCountdownTime() const
{
    const float start = State()->CountdownStartTime;
    return start > 0 ? TimeManager::GetTavrinServerTime() - start : -1;
}

float UpgradeDropRobotStation::getTimeToClaim() const
{
    return State()->IsFinalUpgrade ? TimeToClaimFinalUpgrade : TimeToClaimUpgrade;
}

// --- The server ---

void UpgradeDropRobotStation::setStatus(Status status)
{
    // The order of the conditions matters. The first contest is marked as used even if someone is
    // speaking, so the line is not made up for in a later contest. _hasPlayedContestedDialogue is
    // set just when the line was really started, and the line for three or more players depends on
    // it.
    if (status == Status::Contested && !std::exchange(_hasDropBeenContested, true) && !isAnyoneSpeaking())
    {
        SpeechAudioManager::Instance()->PlaySequence("BR_ContestingUpgradeDrop_" + inOneWord(_upgradeList.Description),
                                                     true, 0);
        _hasPlayedContestedDialogue = true;
    }
    State()->Status = status;
}

// The area is an upright cylinder around the station, limited to 6 units above and below. Robots
// without a player ID and players held by a garbage robot are left out.
std::vector<FirstPersonMover*> UpgradeDropRobotStation::playersInDropArea() const
{
    constexpr float height = 6;
    std::vector<FirstPersonMover*> inside;
    for (Character* robot : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        FirstPersonMover* player = robot ? robot->As<FirstPersonMover>() : nullptr;
        // A player's mount does not count as a competitor.
        if (!player || player->GetPlayFabID().empty() || player->IsGrabbedByGarbageBot())
            continue;
        Vector3 way = player->Position() - Position();
        // Takes the height out of the vector, so that its length is the distance along the ground.
        // With a radius of 4, an offset of (3, 5, 2) is inside at about 3.6, while (3, 7, 2) is
        // too high.
        const float up = std::exchange(way.Y, 0);
        if (way.Length() <= DropAreaRadius && std::abs(up) <= height)
            inside.push_back(player);
    }
    return inside;
}

void UpgradeDropRobotStation::SimulateOwner()
{
    // Keeps the steps from acting again, such as reporting the drop as consumed twice, while the
    // last second runs out.
    if (_isWaitingForDestruction)
        return;
    // The search goes through all living characters, so it is skipped in states that do not need
    // the result.
    const std::vector<FirstPersonMover*> players = IsStatus(Status::Available) || IsStatus(Status::Contested)
                                                       ? playersInDropArea()
                                                       : std::vector<FirstPersonMover*>();
    switch (State()->Status.As<Status>())
    {
    case Status::Falling:
        if (TimeManager::GetTavrinServerTime() - _timeStartedFalling > TimeToFallFromSky)
            setStatus(Status::Available);
        break;
    case Status::Available:
        if (players.size() == 1)
            return serve(*players.front());
        // Reached with nobody or with several players in the area. Either one discards the
        // progress, so a claim needs an unbroken stay, and a contest always begins with the
        // countdown stopped.
        State()->CountdownStartTime = -1;
        if (players.size() > 1)
            setStatus(Status::Contested);
        break;
    case Status::Contested:
        // The player who is left is served from the next step on, with a new countdown.
        if (players.size() < 2)
            setStatus(Status::Available);
        else if (players.size() > 2 && _hasPlayedContestedDialogue && !_hasPlayedContestedBy3Dialogue &&
                 !isAnyoneSpeaking())
        {
            SpeechAudioManager::Instance()->PlaySequence("BR_ContestingUpgradeDrop_ThreeOrMore", true, 0);
            _hasPlayedContestedBy3Dialogue = true;
        }
        break;
    case Status::UpgradeInProgress:
        // The countdown start was set again by claim, so this measures the time since the claim
        // and not since the player stepped in.
        if (getCountdownTime() >= TimeToWaitAfterUpgradingToDestroy)
        {
            if (BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance())
                drops->OnDropConsumedAndRemoved(*this);
            Start(destroyAfterWait());
        }
        break;
    default:
        break;
    }
}

// Called in each step in which exactly one player is in the area. It starts the countdown in the
// first of them and claims the drop in the one where the time is up.
void UpgradeDropRobotStation::serve(FirstPersonMover& player)
{
    // An incompatible player never starts the countdown, so the check is repeated in each step and
    // can succeed later if their upgrades change. Once the countdown runs, it is not repeated.
    if (getCountdownTime() < 0)
    {
        const bool isCompatible = _upgradeList.AreAllUpgradesCompatible(&player);
        if (isCompatible)
            State()->CountdownStartTime = TimeManager::GetTavrinServerTime();
        State()->CurrentPlayerIncompatible = !isCompatible;
    }
    if (player.IsDetached())
        return;
    // Clients find the robot for the arm and the beam through this ID. It is set for an
    // incompatible player too.
    State()->TargetPlayerPlayfabID = player.GetPlayFabID();
    if (!State()->CurrentPlayerIncompatible && getCountdownTime() >= getTimeToClaim() &&
        !MultiplayerMatchManager::Instance()->IsMatchOver())
        claim(player);
}

void UpgradeDropRobotStation::claim(FirstPersonMover& player)
{
    // Restarts the clock for the wait before removal. Without this, the seconds of the claim would
    // count too: after a claim of 5 seconds, a wait of 3 would be over at once.
    State()->CountdownStartTime = TimeManager::GetTavrinServerTime();
    setStatus(Status::UpgradeInProgress);
    Start(creditUpgrades(player.GetPlayFabID()));
    // Has to come before comment, which reads this count to recognize the third drop.
    if (BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance())
        drops->IncreaseDropClaimCount(player.GetPlayFabID(), _upgradeList.Description);
    SpeechAudioManager::Instance()->PlayOneOffAudioClip(
        "BR_GotUpgradeDropUncontested_" + inOneWord(_upgradeList.Description), 0);
    if (!isAnyoneSpeaking())
        comment(player);
}

void UpgradeDropRobotStation::comment(const FirstPersonMover& player) const
{
    constexpr float delay = 2;
    const BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance();
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    // This pair of upgrades takes precedence over the remark on the third drop, so at most one of
    // the two is played.
    if ((_upgradeList.Contains(UpgradeType::RaptorMount) || _upgradeList.Contains(UpgradeType::EnergyLaser)) &&
        player.HasUpgrade(UpgradeType::RaptorMount) && player.HasUpgrade(UpgradeType::EnergyLaser))
        speech.PlaySequence("BR_GotUpgradeDrop_RAPTORANDLASER", true, delay);
    else if (drops && drops->GetDropClaimCount(player.GetPlayFabID()) == 3)
        speech.PlaySequence("BR_GotThirdUpgradeDrop", true, delay);
}

// Takes the ID by value because the routine outlives the call that started it. It also needs the
// station's upgrade list after the wait, so TimeBeforeCreditingUpgrade must end before the station
// is destroyed.
Routine UpgradeDropRobotStation::creditUpgrades(std::string playFabID)
{
    co_await Seconds(TimeBeforeCreditingUpgrade);
    UpgradeManager::Instance()->AddUpgradesToPlayerAsMultiplayerServer(playFabID, _upgradeList.Upgrades);
}

Routine UpgradeDropRobotStation::destroyAfterWait()
{
    // Stops SimulateOwner and keeps a later blast from starting a second wait.
    _isWaitingForDestruction = true;
    co_await Seconds(1);
    // The station may have been detached during the wait by other means.
    if (!IsDetached())
        Self().Destroy();
}

void UpgradeDropRobotStation::OnTriggeredByAutoLaserArea()
{
    // A drop that has been claimed completes its upgrade even inside the laser area, and one that
    // is already exploding is not started again.
    if (!IsOwner() || IsStatus(Status::Exploding) || IsStatus(Status::Spent) || IsStatus(Status::UpgradeInProgress))
        return;
    // No case in SimulateOwner handles this status, so the station then waits for the blast. The
    // change of status makes refreshPresentation fire the laser.
    State()->Status = Status::Exploding;
    if (!LevelManager::Instance()->GetClosestAutomatedLaserSource(Position())) // no laser will ever destroy it
        Start(destroyAfterWait());
}

// The owner schedules the removal, and the other peers show the explosion in the second before it
// takes effect.
void UpgradeDropRobotStation::OnAutoLaserExplodedThis()
{
    if (IsOwner())
    {
        if (!_isWaitingForDestruction)
            Start(destroyAfterWait());
        return;
    }
    FallingRoot->SetActive(false);
    _animator->Play("Exploding");
}

// --- Images and sounds ---

void UpgradeDropRobotStation::refreshPresentation()
{
    // The status can arrive before the description, and showIcon needs the manager. OnFrame
    // repeats the whole refresh on clients once both are there.
    if (State()->UpgradeDescriptionText->empty() || !BattleRoyaleUpgradeDropManager::Instance())
    {
        _isWaitingForStateToPropagateToClient = true;
        return;
    }
    // While the drop can still be won. The outline and posts stay on during the upgrade too, but
    // the beacon goes out as soon as someone has claimed it.
    const bool waits = IsStatus(Status::Available) || IsStatus(Status::Contested);
    for (MeshRenderer* outline : OutlineRenderers)
        outline->SetEnabled(waits || IsStatus(Status::UpgradeInProgress));
    for (Object* post : OutlinePosts)
        post->SetActive(waits || IsStatus(Status::UpgradeInProgress));
    Beacon->SetActive(waits);
    showIcon();
    _animator->SetBool("IsContested", IsStatus(Status::Contested));
    PointLight->SetEnabled(!IsStatus(Status::Falling) && !IsStatus(Status::Exploding));
    showDescription();

    if (IsStatus(Status::Available) || IsStatus(Status::Falling))
    {
        if (State()->IsFinalUpgrade || State()->IsPowerUpgrade)
            show(BeaconAvailableMaterial, SidesAvailableMaterial_Rare, RobotMaterial_Rare, LightColor_Rare);
        else
            show(BeaconNonPowerAvailableMaterial, SidesAvailableMaterial_Common, RobotMaterial_Common,
                 LightColor_Common);
    }
    else if (IsStatus(Status::Contested))
        showContested();
    else if (IsStatus(Status::UpgradeInProgress))
    {
        // The claim ends the available status, and with it refreshCountdown. With a claim time of
        // 5, that may happen before this peer has shown second 5, so the full row of lights and
        // the last sound are made here.
        switchCountdownLights(static_cast<int>(CountdownLights.size()));
        AudioManager::Instance()->PlayOn("BRUpgradeDropCountdown5", *FallingRoot);
        _animator->Play("Upgrading");
    }
    else if (IsStatus(Status::Exploding))
    {
        // Without a laser source there is no blast; the owner then removes the station by itself
        // in OnTriggeredByAutoLaserArea.
        if (AutomatedLaserBlastSource* gun =
                LevelManager::Instance()->GetClosestAutomatedLaserSource(LaserTarget->Position()))
            gun->CreateLaserBlast(*LaserTarget);
    }
}

void UpgradeDropRobotStation::showIcon()
{
    // The icon is made once and kept through later changes of status. If no template is found, the
    // next refresh tries again.
    const Object* icon =
        _upgradeIcon ? nullptr
                     : BattleRoyaleUpgradeDropManager::Instance()->GetIconTemplate(State()->UpgradeDescriptionText);
    if (!icon)
        return;
    IconParent->DestroyChildren();
    _upgradeIcon = App::Current().World.Instantiate(*icon, Placement(*IconParent));
    _upgradeIcon->SetLocalPose({}, {});
    _upgradeIcon->SetLocalScale({1, 1, 1});
}

void UpgradeDropRobotStation::show(const std::shared_ptr<Material>& beacon, const std::shared_ptr<Material>& sides,
                                   const std::shared_ptr<Material>& robot, const Colour& light)
{
    for (MeshRenderer* each : Beacon->AllBelow<MeshRenderer>(Look::Everywhere))
        each->Material = beacon;
    for (MeshRenderer* each : OutlineRenderers)
        each->Material = sides;
    // This list may have empty entries, while the outline renderers must all be set.
    for (MeshRenderer* each : RobotBoxRenderers)
        if (each)
            each->Material = robot;
    PointLight->Colour = light;
}

void UpgradeDropRobotStation::showContested()
{
    switchCountdownLights(0);
    _secondsWaitedLastFrame = -1; // the next countdown may start before this peer learns that the last one has ended
    show(BeaconContestedMaterial, SidesContestedMaterial, RobotMaterial_Contested, LightColor_Contested);
    setBeamTexts(LocalizationManager::Instance()->GetTranslatedString("CONTESTED!"), BeamTextColor_Contested);
    AudioManager::Instance()->PlayOn("BRUpgradeDropContested", *FallingRoot);
}

void UpgradeDropRobotStation::switchCountdownLights(int count)
{
    // A count of 3 lights the entries 0, 1 and 2 and turns the rest off. Zero turns all of them
    // off, and a count beyond the end is harmless.
    for (size_t i = 0; i < CountdownLights.size(); ++i)
        CountdownLights[i]->SetEnabled(static_cast<int>(i) < count);
}

void UpgradeDropRobotStation::setBeamTexts(const std::string& text, const Colour& color)
{
    for (UpgradeDropRobotStationBeamText* label : BeamTextLabels)
    {
        label->SetText(text);
        label->SetColor(color);
    }
}

void UpgradeDropRobotStation::showDescription()
{
    // The language can change at any time, even when the state is gone. During a contest the beams
    // keep their warning.
    if (IsDetached() || IsStatus(Status::Contested))
        return;
    setBeamTexts(LocalizationManager::Instance()->GetTranslatedString(State()->UpgradeDescriptionText),
                 State()->IsPowerUpgrade ? BeamTextColor_Rare : BeamTextColor_Common);
}

void UpgradeDropRobotStation::OnFrame()
{
    if (!TheSession().IsClient() || IsDetached())
        return;
    // Clearing the flag first matters, because refreshPresentation sets it again if it still has
    // to wait.
    if (_isWaitingForStateToPropagateToClient && !State()->UpgradeDescriptionText->empty() &&
        BattleRoyaleUpgradeDropManager::Instance())
    {
        _isWaitingForStateToPropagateToClient = false;
        refreshPresentation();
    }
    const bool isAvailable = IsStatus(Status::Available);
    if (isAvailable)
        refreshCountdown();
    else if (IsStatus(Status::UpgradeInProgress))
        aimArm();
    // The start of the countdown has no callback, so the animation follows it by asking in each
    // frame.
    _animator->SetBool("IsPlayerClaimingUpgrade", isAvailable && getCountdownTime() >= 0);
    // A negative time means that no hiding is pending.
    if (_timeToHideWeldingBeam >= 0 && Time().Now > _timeToHideWeldingBeam)
    {
        WeldingBeam->SetActive(false);
        _timeToHideWeldingBeam = -1;
    }
}

// Turns the running time into lights, sounds and numbers, once for each full second. With a claim
// time of 8, at 2.4 seconds two lights are on, the second sound has played and the labels show 6.
void UpgradeDropRobotStation::refreshCountdown()
{
    constexpr int countdownSounds = 5;
    // Rounding down matters for negative times: a plain cast would turn -0.3 into 0 and take it
    // for a running countdown.
    const int seconds = static_cast<int>(std::floor(getCountdownTime()));
    if (seconds < 0)
    {
        // Restores the description just in the first frame after an interrupted countdown. One
        // that ended before its first full second has changed nothing and needs no restoring.
        if (std::exchange(_secondsWaitedLastFrame, -1) != -1)
        {
            switchCountdownLights(0);
            showDescription();
        }
        return;
    }
    // During second 0 the description stays and the lights are off. Later frames of the same
    // second are skipped, otherwise the sound would start again in each of them.
    if (seconds > 0 && seconds != _secondsWaitedLastFrame)
    {
        _secondsWaitedLastFrame = seconds;
        switchCountdownLights(seconds);
        // Sounds exist for 1 to 5 only, so a longer countdown goes on silently after that.
        if (seconds <= countdownSounds)
            AudioManager::Instance()->PlayOn("BRUpgradeDropCountdown" + std::to_string(seconds), *FallingRoot);
        for (UpgradeDropRobotStationBeamText* label : BeamTextLabels)
            label->SetCountDownNumber(RoundToInt(getTimeToClaim() - static_cast<float>(seconds)));
    }
    aimArm();
}

// Null if the player is unknown, dead or has no model yet; callers then leave arm and beam as they
// are.
FirstPersonMover* UpgradeDropRobotStation::targetPlayer() const
{
    Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(State()->TargetPlayerPlayfabID);
    FirstPersonMover* player = robot ? robot->As<FirstPersonMover>() : nullptr;
    return player && player->IsAttachedAndAlive() && player->HasCharacterModel() ? player : nullptr;
}

void UpgradeDropRobotStation::aimArm()
{
    const FirstPersonMover* player = targetPlayer();
    if (!player)
        return;
    const Vector3 chest = player->GetCenterOfChestPosition();
    // The angle is local, so the station's own turn is subtracted: a player at 120 degrees from a
    // station turned by 90 needs 30.
    ArmInner->SetLocalEuler({0, YawOf(chest - ArmInner->Position()) - Self().LocalEuler().Y, 0});
    if (!WeldingBeam->IsActiveSelf())
        return;
    WeldingBeam->LookAt(chest);
    // Half the distance, so the beam must be 2 units long at scale 1. A chest 6 units away gives a
    // scale of 3.
    WeldingBeam->SetLocalScale({1, 1, Distance(WeldingBeam->Position(), chest) / 2});
}

void UpgradeDropRobotStation::CreateWeldingEffect()
{
    FirstPersonMover* player = IsDetached() ? nullptr : targetPlayer();
    if (!player)
        return;
    // Has to come before aimArm, which does not aim a hidden beam.
    WeldingBeam->SetActive(true);
    // A further call while the beam is visible extends its time, and OnFrame hides it afterwards.
    _timeToHideWeldingBeam = Time().Now + WeldingTimeToLive;
    aimArm();
    const Vector3 chest = player->GetCenterOfChestPosition();
    // Attached to the player, so that the sparks follow if they move.
    if (Object* sparks = AttackManager::Instance()->CreateWeldingVFX(chest))
        sparks->SetParent(&player->Self());
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->Welding, chest);
}

} // namespace tarnwick
