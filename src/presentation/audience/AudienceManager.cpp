/*
 * Turns the arena's placement lines into seats, deals them out to one list per look, and plays
 * reactions by giving those lists transformer objects. InitializeAudienceDataForLevel has to run
 * first: without its lists nothing is drawn, and random seats and enemy spawns yield nothing.
 * PlayAudienceReaction swaps the transformers and may put an intro first. OnLateFrame then draws,
 * completes a pending transition when its time has come and adjusts the cheering volume. The
 * lists, the pending reaction and the cheering sound are the state that these steps share.
 */
#include "presentation/audience/AudienceManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shown.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/audience/AudienceMatrixTransformers.h"
#include "presentation/audience/AudienceRoot.h"
#include "presentation/audience/AudienceRoot2019.h"
#include "presentation/audience/AudienceSpawnEnemyAnimator.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraMover.h"

namespace tarnwick
{

void AudienceMatrixTransformerList::Describe(TypeOf<AudienceMatrixTransformerList>& type)
{
    type.Field("OneTransformerPerAudienceVariant", &AudienceMatrixTransformerList::OneTransformerPerAudienceVariant);
    type.Field("MatrixTransformerTemplates", &AudienceMatrixTransformerList::MatrixTransformerTemplates);
}

void AudienceReactionConfiguration::Describe(TypeOf<AudienceReactionConfiguration>& type)
{
    type.Field("ReactionType", &AudienceReactionConfiguration::ReactionType);
    type.Field("IntroToPlay", &AudienceReactionConfiguration::IntroToPlay);
    type.Field("IntroDuration", &AudienceReactionConfiguration::IntroDuration);
    type.Field("Variants", &AudienceReactionConfiguration::Variants);
}

// Draws again until the index differs from the last one. With three variants and 1 picked last,
// the result is 0 or 2. A single variant is exempt, as the loop would never end. The initial -1
// matches no index, so the first draw is always accepted.
const AudienceMatrixTransformerList* AudienceReactionConfiguration::GetRandomReactionTransformList()
{
    const int count = static_cast<int>(Variants.size());
    if (count == 0)
        return nullptr;
    int index = 0;
    do
        index = Shown::Here().Chance.Int(0, count);
    while (count > 1 && index == _lastReactionPicked);
    _lastReactionPicked = index;
    return &Variants[static_cast<size_t>(index)];
}

void AudienceManager::Describe(TypeOf<AudienceManager>& type)
{
    // The lower limit matters because seatsFor divides by this distance.
    type.Field("SpaceBetweenRobots", &AudienceManager::SpaceBetweenRobots).AtLeast(0.5);
    type.Field("AudienceTemplates", &AudienceManager::AudienceTemplates);
    // Must not be 0, because the number of seats is divided by it.
    type.Field("AudienceVariantsToSpawn", &AudienceManager::AudienceVariantsToSpawn).AtLeast(1);
    type.Field("Reactions", &AudienceManager::Reactions);
    type.Field("AudienceSpawnEnemyAnimatorPool", &AudienceManager::AudienceSpawnEnemyAnimatorPool);
    type.Field("AudienceVolumeGainPerPlayerZ", &AudienceManager::AudienceVolumeGainPerPlayerZ);
    type.Field("AudienceMinVolume", &AudienceManager::AudienceMinVolume);
    type.Field("AudienceMaxVolume", &AudienceManager::AudienceMaxVolume);
}

// The lift fades the cheering out, while leaving for the menu or restarting cuts it off at once.
void AudienceManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::ArenaLiftStartedDown, this, &AudienceManager::onArenaLiftStartedDown);
    events.AddEventListener(GlobalEvents::ExitingToMainMenu, this, &AudienceManager::stopCheering);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &AudienceManager::stopCheering);
}

// --- Seats ---

std::vector<AudienceSeat> AudienceManager::seatsFor(const LevelEditorArenaSettings& settings) const
{
    std::vector<AudienceSeat> seats;
    const auto fill = [&](const AudiencePlacementLine& line)
    {
        // The gaps are rounded down and then stretched to fill the whole line. A line of length
        // 10.5 with a spacing of 2 gets 5 gaps, so 6 seats that are 2.1 apart, including both
        // ends. A line shorter than the spacing has no gaps and gets one seat at its start,
        // without dividing by zero.
        const Vector3 start = line.StartPos->Position(), way = line.EndPos->Position() - start;
        const int gaps = static_cast<int>(way.Length() / SpaceBetweenRobots);
        for (int i = 0; i <= gaps; ++i)
            seats.push_back({start + (gaps > 0 ? way * (static_cast<float>(i) / static_cast<float>(gaps)) : Vector3()),
                             line.Self().Rotation()});
    };
    // A line that is marked as neither lower, middle nor top is never hidden by the settings.
    const auto isHidden = [&](const AudiencePlacementLine& line)
    {
        return (line.IsLower && settings.HideLowerAudience) || (line.IsMiddle && settings.HideMiddleAudience) ||
               (line.IsTop && settings.HideUpperAudience);
    };
    if (const AudienceRoot2019* root = App::Current().World.First<AudienceRoot2019>(Look::Everywhere))
    {
        for (const auto* lines : {&root->NormalPlacementLines, &root->VipPlacementLines})
            for (const Ref<AudiencePlacementLine>& line : *lines)
                if (!isHidden(*line))
                    fill(*line);
        // The settings that hide rows are deliberately not checked here, since they may be why
        // there are no seats. VIP lines are preferred, and normal lines serve if there are none.
        if (seats.empty() && GameModeManager::IsTwitchMode()) // viewers' enemies must come from somewhere
            for (const Ref<AudiencePlacementLine>& line :
                 root->VipPlacementLines.empty() ? root->NormalPlacementLines : root->VipPlacementLines)
                fill(*line);
    }
    return seats;
}

void AudienceManager::InitializeAudienceDataForLevel(const LevelEditorArenaSettings& arenaSettings)
{
    Random& chance = Shown::Here().Chance;
    if (AudienceRoot* cheers = AudienceRoot::Instance())
        cheers->StopCheering();
    std::vector<AudienceSeat> seats = seatsFor(arenaSettings);
    // Rounded down, so all lists get the same number of seats and the remainder stays empty: 100
    // seats for 3 variants make 33 each, with 1 left over.
    const size_t perList = seats.size() / static_cast<size_t>(AudienceVariantsToSpawn);
    std::vector<Ref<Object>> looks = AudienceTemplates;
    // Carriers were given a reference to one of the lists when they took off. They have to let go
    // of it before the lists are destroyed below.
    for (Object* carrier : AudienceSpawnEnemyAnimatorPool.GetAllActiveObjects())
        carrier->Find<AudienceSpawnEnemyAnimator>()->ForgetSeat();
    _matrixLists.clear();
    for (int i = 0; i < AudienceVariantsToSpawn; ++i)
    {
        if (looks.empty())
            return;
        const auto look = looks.begin() + chance.Int(0, static_cast<int>(looks.size()));
        const Object& model = **look;
        AudienceBotMatrixList& list = _matrixLists.emplace_back();
        list.MeshToDraw = model.Find<MeshRenderer>()->Mesh;
        list.MaterialToDraw = model.Find<MeshRenderer>()->Material;
        list.Scale = model.LocalScale();
        std::vector<AudienceSeat> own;
        for (size_t k = 0; k < perList; ++k)
        {
            // Moves a random seat to the end and takes it from there. No seat is dealt out twice,
            // and nothing has to be shifted as it would be when erasing from the middle.
            std::swap(seats[static_cast<size_t>(chance.Int(0, static_cast<int>(seats.size())))], seats.back());
            own.push_back({seats.back().Position, seats.back().Rotation * model.Rotation()});
            seats.pop_back();
        }
        list.SetSeats(std::move(own));
        // Two variants never get the same entry of AudienceTemplates. This invalidates `look` and
        // `model`, so it has to come last.
        looks.erase(look);
    }
    // The lists are new and have no transformers yet, so a reaction has to be played to provide
    // them.
    PlayAudienceReaction(AudienceReactionType::Idle);
}

std::optional<Matrix> AudienceManager::GetRandomAudienceMatrix() const
{
    if (_matrixLists.empty())
        return std::nullopt;
    Random& chance = Shown::Here().Chance;
    // Picking a list first and then a seat is still fair to every seat, because all lists were
    // given equally many.
    const std::vector<Matrix>& seats = chance.Pick(_matrixLists).StartMatricies();
    return seats.empty() ? std::nullopt : std::optional(chance.Pick(seats));
}

bool AudienceManager::HasTwitchSpawnsAvailable() const
{
    return std::ranges::any_of(_matrixLists, &AudienceBotMatrixList::HasTwitchSpawnsAvailable);
}

std::optional<Matrix> AudienceManager::GetRandomAudienceMatrixInView() const
{
    // Limits the search, as perhaps no seat is in view. After 60 further draws, the last seat is
    // returned even if the player can't see it. Without a camera, the first one is.
    constexpr int tries = 60;
    const Camera* eye = Camera::Main();
    std::optional<Matrix> seat = GetRandomAudienceMatrix();
    for (int i = 0; eye && seat && i < tries && !eye->Sees(Bounds::Around(seat->Origin, {4, 4, 4})); ++i)
        seat = GetRandomAudienceMatrix();
    return seat;
}

bool AudienceManager::LetNearestFollow(Object& leader, float reach)
{
    AudienceBotMatrixList* nearest = nullptr;
    int index = -1;
    for (AudienceBotMatrixList& list : _matrixLists)
        if (const int found = list.FindNearest(leader.Position(), reach); found >= 0)
            nearest = &list, index = found;
    if (nearest)
        nearest->LetFollow(index, leader);
    return nearest;
}

void AudienceManager::ReleaseFollower(const Object& leader)
{
    // Every list is asked, because the manager doesn't record which one the follower came from.
    for (AudienceBotMatrixList& list : _matrixLists)
        list.ReleaseFollower(leader);
}

void AudienceManager::MakeRandomAudienceMemberSpawnEnemy(const TwitchSpawnRequest& twitchSpawnRequestData,
                                                         const Vector3& spawnLocation)
{
    // Lists without a free member are sorted out first, so that a seat is never claimed from them.
    // The check also comes before the pool is used, so no carrier is taken when nobody can fly.
    std::vector<AudienceBotMatrixList*> candidates;
    for (AudienceBotMatrixList& list : _matrixLists)
        if (list.HasTwitchSpawnsAvailable())
            candidates.push_back(&list);
    if (candidates.empty())
        return;
    // The choice is between lists, not members: a list with one free member is as likely as a list
    // with fifty.
    AudienceBotMatrixList& list = *Shown::Here().Chance.Pick(candidates);
    auto& carrier = *AudienceSpawnEnemyAnimatorPool.InstantiateNewObject()->Find<AudienceSpawnEnemyAnimator>();
    carrier.StartFlyingToEnemySpawnPoint(list, list.ClaimRandomIndexForTwitchSpawn(carrier), spawnLocation,
                                         twitchSpawnRequestData);
}

// --- Reactions ---

void AudienceManager::PlayAudienceReaction(AudienceReactionType reactionType)
{
    const auto configurationOf = [this](AudienceReactionType type)
    {
        const auto found = std::ranges::find(Reactions, type, &AudienceReactionConfiguration::ReactionType);
        return found == Reactions.end() ? nullptr : &*found;
    };
    // If the reaction has an intro, the intro takes its place and the reaction is remembered for
    // later. When OnLateFrame asks for the remembered reaction, it equals _reactionToTransitionTo,
    // so the loop is skipped and the reaction itself is played.
    AudienceReactionConfiguration* configuration = configurationOf(reactionType);
    while (configuration && configuration->IntroToPlay != AudienceReactionType::None &&
           reactionType != _reactionToTransitionTo)
    {
        _reactionToTransitionTo = reactionType;
        _timeToTransitionToReaction = Time().Now + configuration->IntroDuration;
        reactionType = configuration->IntroToPlay;
        configuration = configurationOf(reactionType);
    }
    // The previous transformers are still untouched here, so the audience goes on moving as
    // before. That also holds during an intro that isn't configured, until the transition is due.
    if (!configuration)
        return;

    // The lists still refer to these objects, so each path below has to replace or clear the
    // transformers of every list.
    for (const Ref<Object>& transformer : _activeMatrixTransformers)
        if (transformer)
            transformer->Destroy();
    _activeMatrixTransformers.clear();

    // The sound starts together with an intro, when the pending reaction differs from the one
    // played now. If VictoryCheer has the intro IntroAmazed, it starts with IntroAmazed and simply
    // continues when VictoryCheer follows, as both are equal then.
    if (reactionType == AudienceReactionType::Idle)
        stopCheering();
    else if (reactionType != AudienceReactionType::None && _reactionToTransitionTo != AudienceReactionType::None &&
             _reactionToTransitionTo != reactionType &&
             ArenaLiftManager::Instance()->GetLiftTarget() != ArenaLiftPosition::UpgradeRoom)
    {
        stopCheering();
        _audienceCheeringAudioSource =
            AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->AudienceCheering, 2, true, 1, 0);
    }

    // Remembers each object, so that the next reaction can destroy it. A template must have an
    // AudienceMatrixTransformer, because the result is used unchecked.
    const auto make = [this](const Ref<Object>& source) -> AudienceMatrixTransformer&
    {
        Object& made = App::Current().World.Instantiate(*source, Self());
        _activeMatrixTransformers.emplace_back(&made);
        return *made.Find<AudienceMatrixTransformer>();
    };
    const AudienceMatrixTransformerList* variant = configuration->GetRandomReactionTransformList();
    if (!variant || variant->MatrixTransformerTemplates.empty())
    {
        for (AudienceBotMatrixList& list : _matrixLists)
            list.ClearMatrixTransformers();
        return;
    }
    const std::vector<Ref<Object>>& sources = variant->MatrixTransformerTemplates;
    if (variant->OneTransformerPerAudienceVariant)
    {
        // Templates are reused in turn if there are fewer than lists: with 2 templates, 5 lists
        // use 0, 1, 0, 1, 0. Each list still gets an object of its own.
        for (size_t i = 0; i < _matrixLists.size(); ++i)
            _matrixLists[i].SetMatrixTransformer(make(sources[i % sources.size()]));
        return;
    }
    // Here each template is instantiated once, and all lists receive the same objects.
    std::vector<Ref<AudienceMatrixTransformer>> shared;
    for (const Ref<Object>& source : sources)
        shared.emplace_back(&make(source));
    for (AudienceBotMatrixList& list : _matrixLists)
        list.SetMatrixTransformers(shared);
}

void AudienceManager::stopCheering()
{
    if (_audienceCheeringAudioSource)
        _audienceCheeringAudioSource->StopPlaying();
    _audienceCheeringAudioSource = nullptr;
}

// The reference is dropped although the sound still plays. Otherwise followThePlayer would go on
// setting the volume during the fade.
void AudienceManager::onArenaLiftStartedDown()
{
    if (_audienceCheeringAudioSource)
        _audienceCheeringAudioSource->FadeOut(2);
    _audienceCheeringAudioSource = nullptr;
}

// --- Each frame ---

void AudienceManager::OnLateFrame()
{
    // A pending transition also waits while the arena is hidden, and is made up for in the first
    // frame in which it is shown again.
    if (_matrixLists.empty() || !isThere())
        return;
    draw();
    if (_reactionToTransitionTo != AudienceReactionType::None && Time().Now >= _timeToTransitionToReaction)
    {
        // The pending reaction must be reset after this call, not before. PlayAudienceReaction
        // recognizes by it that the intro is over, and would otherwise start the intro again and
        // again.
        PlayAudienceReaction(_reactionToTransitionTo);
        _reactionToTransitionTo = AudienceReactionType::None;
    }
    followThePlayer();
}

bool AudienceManager::isThere() const
{
    return !GameFlowManager::Instance()->IsInEditorMode() && !LevelManager::Instance()->IsCurrentLevelHidingTheArena();
}

// Returns a view and not a copy, so it should be used before the lists change.
std::span<const Matrix> AudienceManager::GetDrawnMatricies(const AudienceBotMatrixList& list) const
{
    // Checked here as well as in OnLateFrame, because others can call this method directly.
    if (!isThere())
        return {};
    // With its robot's back to the wall, a player's camera is among the first rows.
    const Camera* eye = Camera::Main();
    // Members are left out only for a camera whose PlayerCameraMover is enabled. Any other camera
    // gets the whole list.
    const PlayerCameraMover* mover = eye ? eye->Find<PlayerCameraMover>() : nullptr;
    const bool followsRobot = mover && mover->IsEnabled();
    return followsRobot ? list.GetMatriciesAwayFrom(eye->Self().Drawn().Origin) : list.GetCurrentMatricies();
}

void AudienceManager::draw()
{
    Renderer* renderer = App::Current().Find<Renderer>();
    if (!renderer || renderer->SkipsFrames)
        return;
    // One call draws a whole variant, since its robots share mesh and material.
    for (const AudienceBotMatrixList& list : _matrixLists)
        if (!list.StartMatricies().empty())
            renderer->DrawCrowd(list.MeshToDraw, list.MaterialToDraw, GetDrawnMatricies(list), Self().Layer());
}

void AudienceManager::followThePlayer()
{
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    if (!_audienceCheeringAudioSource || !player)
        return;
    // The distance from the middle raises the volume from the minimum to the maximum. With a gain
    // of 0.02 and volumes from 0.2 to 1, a player at z = -25 gets 0.2 + 0.5 * 0.8 = 0.6, and from
    // a distance of 50 on it stays at 1.
    const float louder = AudienceVolumeGainPerPlayerZ * std::abs(player->Position().Z);
    _audienceCheeringAudioSource->SetVolume(
        std::min(AudienceMaxVolume, AudienceMinVolume + louder * (AudienceMaxVolume - AudienceMinVolume)));
}

} // namespace tarnwick
