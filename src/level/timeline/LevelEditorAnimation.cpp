#include "level/timeline/LevelEditorAnimation.h"
#include "ai/AIController.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/util/CacheManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/staging/PlayAnimationOnCharacter.h"
#include "level/staging/PlayRealtimeSpeech.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "net/schema/LevelObjectEvents.h"
#include "presentation/speech/PlaySpeechSequence.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputController.h"

namespace tarnwick
{

namespace
{
constexpr double samplesPerSecond = LevelEditorAnimationManager::SamplesPerSecond;

/// Most levels have animations that start automatically, so this is logged only once.
struct AutoPlayNews
{
    bool IsKnown = false;
};

/// How often animations have changed other objects.
struct ChangesByAnimations
{
    int64_t Count = 0;
};

bool isTransform(const AnimatedPropertyTrack& track)
{
    return track.PropertyType >= AnimatedPropertyType::Position && track.PropertyType <= AnimatedPropertyType::Scale;
}
} // namespace

void LevelEditorAnimation::Describe(TypeOf<LevelEditorAnimation>& type)
{
    using Self = LevelEditorAnimation;
    type.Field("AnimationName", &Self::AnimationName).IncludeInLevelEditor({.DisableValidation = true});
    type.Field("TrackData", &Self::TrackData).IncludeInLevelEditor({.IsHiddenField = true, .DisableValidation = true});
    type.Field("Looping", &Self::Looping).IncludeInLevelEditor();
    type.Field("OnlyPlayOnce", &Self::OnlyPlayOnce).IncludeInLevelEditor();
    type.Field("AutoPlay", &Self::AutoPlay).IncludeInLevelEditor();
    type.Field("PlayTriggers", &Self::PlayTriggers).IncludeInLevelEditor();
    type.Field("StopTriggers", &Self::StopTriggers).IncludeInLevelEditor();
    type.Field("IgnoreTimeScale", &Self::IgnoreTimeScale).IncludeInLevelEditor({.IsHiddenFromNonDevEditor = true});
}

// --- Setup ---

void LevelEditorAnimation::OnStarted()
{
    if (LevelEditorScreenshotManager::IsTakingScreenshots())
        return;
    _placed = Find<ObjectPlacedInLevel>();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (GameModeManager::IsInLevelEditor())
    {
        if (_placed)
            _placed->AddValueChangedListener(
                Callback<const std::string&>(*this,
                                             [this](const std::string&)
                                             {
                                                 refreshDisplayName();
                                                 DispatchEvent(GlobalEvents::LevelEditorAnimationValuesChanged);
                                             }));
        refreshDisplayName();
        events.AddEventListener(GlobalEvents::LevelEditorLevelAboutToSave, this, &LevelEditorAnimation::StoreTracks);
        for (Event<> changed :
             {GlobalEvents::LevelEditorAnimationKeyframeChanged, GlobalEvents::LevelEditorAnimationKeyframesDeleted})
            events.AddEventListener(changed, this, &LevelEditorAnimation::refreshKeyframes);
    }
    else
    {
        bindToZones(PlayTriggers);
        bindToZones(StopTriggers);
        for (Event<> released : {GlobalEvents::AIControllerEnabled, GlobalEvents::PlayerInputEnabledFromAnimation})
            events.AddEventListener(released, this, &LevelEditorAnimation::releaseRobots);
        if (GameModeManager::Is(GameMode::Story))
            events.AddEventListener(GlobalEvents::PlayerKilledWithNoClones, this, &LevelEditorAnimation::onRunLost);
        _shouldStartPlayingNextUpdate = AutoPlay;
    }
    if (!_hasTracks)
        readTracks();
    if (GameModeManager::IsInLevelEditor()) // or a new object would be animated once it gets the id of a missing one
        RemoveTracksWithObjectMissing();
    refreshKeyframes();
    // Preparing the first spoken word takes a long time. Nobody notices it while the level is loading.
    if (!GameModeManager::IsInLevelEditor() &&
        std::ranges::any_of(_tracks,
                            [](const auto& track) { return track->PropertyType == AnimatedPropertyType::Speak; }))
        RealtimeSpeechManager::Instance()->GetRealtimeSpeechLength("a", {});
}

void LevelEditorAnimation::refreshDisplayName()
{
    if (_placed)
        _placed->SetDisplayName(AnimationName);
}

void LevelEditorAnimation::readTracks()
{
    _hasTracks = true;
    try
    {
        _tracks = ReadTrackData(TrackData);
    }
    catch (const DataError& error)
    {
        // The text may come from another version, so it is kept when the level is saved.
        TheLog().Warning("The animation '" + AnimationName + "' cannot be read: " + error.what());
        _isTrackDataBroken = true;
    }
    for (const auto& track : _tracks)
        track->Initialize(*this);
}

void LevelEditorAnimation::StoreTracks()
{
    if (!_hasTracks || (_isTrackDataBroken && _tracks.empty()))
        return;
    TrackData = WriteTrackData(_tracks);
    if (ObjectPlacedInLevel* placed = GetObjectPlacedInLevel())
        placed->SetCustomInspectorStringValue("LevelEditorAnimation", "TrackData", TrackData);
}

void LevelEditorAnimation::refreshKeyframes()
{
    for (const auto& track : _tracks)
        track->RefreshKeyframeSubclassList();
    _maxFrame = GetMaxFrame();
}

int LevelEditorAnimation::GetMaxFrame() const
{
    int last = 0;
    for (const auto& track : _tracks)
        last = std::max(last, track->GetMaxFrame());
    return last;
}

/// The editor also calls this before the animation has started.
ObjectPlacedInLevel* LevelEditorAnimation::GetObjectPlacedInLevel() const
{
    if (_placed)
        return _placed;
    return Find<ObjectPlacedInLevel>();
}

Object* LevelEditorAnimation::GetLevelRoot() const
{
    const ObjectPlacedInLevel* placed = GetObjectPlacedInLevel();
    return placed ? placed->GetLevelRoot() : nullptr;
}

std::vector<ObjectPlacedInLevel*> LevelEditorAnimation::GetAllObjectsReferencedByTracks() const
{
    std::vector<ObjectPlacedInLevel*> objects;
    for (const auto& track : _tracks)
        if (ObjectPlacedInLevel* target = track->GetTargetObject();
            target && std::ranges::find(objects, target) == objects.end())
            objects.push_back(target);
    return objects;
}

bool LevelEditorAnimation::HasTransformTracksForObject(const ObjectPlacedInLevel& object) const
{
    return std::ranges::any_of(_tracks, [&](const auto& track)
                               { return isTransform(*track) && track->TargetObjectID == object.UniqueIndex; });
}

// --- Zones ---

void LevelEditorAnimation::ActivateFromTrigger(const std::string& zoneID)
{
    // Clients hear from the server. Their own zone can call it much later, and a short animation would play twice.
    if (TheSession().IsClient() && !IgnoreTimeScale)
        return;
    const bool wasPlaying = _isPlaying;
    if (listsZone(PlayTriggers, zoneID))
        Play();
    else if (listsZone(StopTriggers, zoneID))
        StopPlaying();
    if (_isPlaying != wasPlaying && TheSession().IsServer())
        tell(GlobalTargets::AllClients);
}

bool LevelEditorAnimation::HasOptions(const std::string& fieldName)
{
    return fieldName == "PlayTriggers" || fieldName == "StopTriggers";
}

bool LevelEditorAnimation::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    return HasOptions(fieldName) && listsZone(fieldName == "PlayTriggers" ? PlayTriggers : StopTriggers, option);
}

// --- Playing ---

/// The server's clock, calculated from the tick count. A float would soon lose precision.
double LevelEditorAnimation::clock() const
{
    const Clocks& time = Time();
    if (IgnoreTimeScale)
        return time.UnscaledNow;
    return time.InSession ? time.ServerFrame * static_cast<double>(time.Step) : time.Now;
}

void LevelEditorAnimation::Play()
{
    if (_isPlaying || _hasEndedWithRun)
        return;
    if (_currentFrame >= _maxFrame)
    {
        if (OnlyPlayOnce && _hasShownFrame)
            return;
        _currentFrame = 0;
    }
    _hasShownFrame = false;
    _isPlaying = true;
    _lastFrameRendered = _currentFrame - 1;
    _passed = _currentFrame;
    _startTime = clock() - _currentFrame / samplesPerSecond;
    for (const auto& track : _tracks)
        track->SetDisabled(false);
    _moved.clear();
    for (ObjectPlacedInLevel* object : GetAllObjectsReferencedByTracks())
    {
        _moved.emplace_back(*object);
        object->OnAnimationStarted(this);
    }
}

void LevelEditorAnimation::StopPlaying()
{
    if (!_isPlaying)
        return;
    if (GameModeManager::IsInLevelEditor())
        SetCurrentFrame(_currentFrame);
    _isPlaying = false;
    for (ObjectPlacedInLevel* object : std::exchange(_moved, {}))
        if (object)
            object->OnAnimationStopped(this);
}

void LevelEditorAnimation::onRunLost()
{
    if (Looping)
        return;
    _hasEndedWithRun = true;
    StopPlaying();
}

void LevelEditorAnimation::OnPostStart()
{
    // On fast screens, not every frame has a tick. If it is about to be hidden, it would only begin when it appears.
    if (_shouldStartPlayingNextUpdate)
        advance();
}

void LevelEditorAnimation::OnPhysicsStep()
{
    if (IgnoreTimeScale)
        return;
    if (!_isPlaying || timeOfEnd() >= clock() - Time().Step)
        return advance();
    // It was hidden, or this game has stood still. If several have moved the same object meanwhile, the one that ended
    // last counts.
    std::vector<LevelEditorAnimation*> all = App::Current().World.All<LevelEditorAnimation>();
    std::ranges::stable_sort(all, {}, &LevelEditorAnimation::timeOfEnd);
    for (LevelEditorAnimation* animation : all)
        animation->advance();
}

double LevelEditorAnimation::timeOfEnd() const { return Looping ? clock() : _startTime + _maxFrame / samplesPerSecond; }

void LevelEditorAnimation::OnFrame()
{
    if (IgnoreTimeScale)
        advance();
}

void LevelEditorAnimation::advance()
{
    if (const SceneTransitionManager* transition = SceneTransitionManager::Instance();
        transition && transition->IsDisconnecting())
        return;
    if (std::exchange(_shouldStartPlayingNextUpdate, false))
    {
        if (!std::exchange(App::Current().Kept<AutoPlayNews>().IsKnown, true))
            TheLog().Message("_shouldStartPlayingNextUpdate");
        Play();
        // Clients start it as soon as they have built the level, which can be sooner or later than here.
        if (TheSession().IsServer())
            tell(GlobalTargets::AllClients);
    }
    if (!_isPlaying)
        return;
    _passed = std::max(_passed, (clock() - _startTime) * samplesPerSecond);
    show(moment());
    if (!Looping && _currentFrame >= _maxFrame)
        StopPlaying();
}

double LevelEditorAnimation::moment() const
{
    if (Looping)
        return _maxFrame > 0 ? std::fmod(_passed, _maxFrame) : 0;
    return std::rint(_passed) >= _maxFrame ? _maxFrame : _passed;
}

// --- Following the server ---

namespace
{
/// How much earlier, in seconds, a client can have begun or ended the same thing.
constexpr double jitter = 0.25;

/// Sent instead of the start time if the animation has stopped: the moment in seconds, as a negative number. The
/// server's clock is never negative.
float asStop(double moment) { return static_cast<float>(-1 - moment / samplesPerSecond); }
double momentOf(float stop) { return (-1 - double{stop}) * samplesPerSecond; }
} // namespace

void LevelEditorAnimation::tell(const Route& route) const
{
    if (const int index = networkIndex(); index != 0 && !IgnoreTimeScale && (_isPlaying || _hasShownFrame))
        FireTrapStartTimeEvent::Post(route, index, _isPlaying ? static_cast<float>(_startTime) : asStop(moment()));
}

void LevelEditorAnimation::OnEvent(FireTrapStartTimeEvent& event)
{
    if (!isMeant(event.UniqueLevelID) || IgnoreTimeScale)
        return;
    _shouldStartPlayingNextUpdate = false;
    if (event.StartServerTime < 0)
        return standAt(momentOf(event.StartServerTime));
    if (!_isPlaying && _hasShownFrame && _currentFrame >= _maxFrame && _startTime > event.StartServerTime - jitter)
        return; // already played to its end here
    if (event.StartServerTime > timeOfEnd())
        advance(); // or it would not begin anew if it has not ended here yet
    Play();
    _startTime = event.StartServerTime;
}

void LevelEditorAnimation::standAt(double moment)
{
    const bool isOver = !_isPlaying && _hasShownFrame && _currentFrame >= _maxFrame;
    if (isOver && std::rint(moment) >= _maxFrame)
        return;
    const bool isNextRun = isOver && moment < _maxFrame - jitter * samplesPerSecond;
    const int lastFrame = isNextRun ? -1 : _lastFrameRendered;
    Play();
    // If it has gone further here, it comes back, and nothing is called again.
    _lastFrameRendered = std::min(lastFrame, static_cast<int>(std::rint(moment)));
    _passed = moment;
    _isCatchingUp = true;
    show(moment);
    _isCatchingUp = false;
    StopPlaying();
}

// --- Showing a frame ---

void LevelEditorAnimation::show(double moment)
{
    _currentFrame = static_cast<int>(std::rint(moment));
    for (const auto& track : AnimatedTracks(_tracks))
        if (ObjectPlacedInLevel* target =
                track->HasAnyKeyframes() && !track->IsDisabled() ? track->GetTargetObject() : nullptr)
            apply(*track, *target, moment);
    if (_isPlaying)
    {
        _hasShownFrame = true;
        _lastFrameRendered = _currentFrame;
        _lastChange = ++App::Current().Kept<ChangesByAnimations>().Count;
    }
    DispatchEvent(GlobalEvents::LevelEditorAnimationCurrentFrameChanged);
}

void LevelEditorAnimation::apply(AnimatedPropertyTrack& track, ObjectPlacedInLevel& target, double moment)
{
    Object& object = target.Self();
    switch (track.PropertyType)
    {
    case AnimatedPropertyType::Position:
        target.OnPositionAboutToChange();
        object.SetPosition(static_cast<AnimatedVector3Track&>(track).GetValueAt(moment));
        break;
    case AnimatedPropertyType::Rotation:
        target.OnRotationAboutToChange();
        object.SetLocalRotation(static_cast<AnimatedVector3Track&>(track).GetQuaternionValueAt(moment));
        break;
    case AnimatedPropertyType::Scale:
        target.OnScaleAboutToChange();
        object.SetLocalScale(static_cast<AnimatedVector3Track&>(track).GetValueAt(moment));
        break;
    case AnimatedPropertyType::ChildRotation:
    {
        const auto& part = static_cast<AnimatedVector3ChildTrack&>(track);
        PlayAnimationOnCharacter* robot = target.Find<PlayAnimationOnCharacter>();
        if (robot && (part.IsUpperBody ? robot->ManualUpperAnimationOn : robot->ManualLegsAnimationOn))
            robot->SetChildRotationFromAnimation(part.IsUpperBody, part.ChildName, part.GetQuaternionValueAt(moment));
        break;
    }
    case AnimatedPropertyType::FloatValue:
    {
        const auto& value = static_cast<AnimatedFloatTrack&>(track);
        target.SetFloatValueFromAnimation(value.ClassName, value.FieldName, value.GetValueAt(moment));
        break;
    }
    case AnimatedPropertyType::BoolValue:
    {
        const auto& value = static_cast<AnimatedBoolTrack&>(track);
        target.SetBoolValueFromAnimation(value.ClassName, value.FieldName, value.GetValueAt(moment));
        break;
    }
    case AnimatedPropertyType::CallMethod:
        for (const AnimatedStringKeyframe* key : dueKeys(static_cast<AnimatedStringTrack&>(track)))
            if (!isPast(*key) || !isLeftToServer(target))
                App::Current().Guard("LevelEditorAnimation", "CallMethod",
                                     [&] { target.ExecuteMethodFromAnimation(key->Value); });
        break;
    case AnimatedPropertyType::PlayUpperAnimation:
    case AnimatedPropertyType::PlayLegsAnimation:
        animateRobot(static_cast<AnimatedStringTrack&>(track), target);
        break;
    case AnimatedPropertyType::PlaySound:
        playSounds(static_cast<AnimatedStringTrack&>(track), target);
        break;
    case AnimatedPropertyType::Speak:
    case AnimatedPropertyType::PlaySpeechSentence:
        speak(static_cast<AnimatedStringTrack&>(track), target);
        break;
    case AnimatedPropertyType::None:
    case AnimatedPropertyType::Folder:
        break;
    }
}

/// The server tells its clients what has become of sections and doors, and they can have changed again since. What
/// begins with the level, such as music, comes once for each player.
bool LevelEditorAnimation::isLeftToServer(const ObjectPlacedInLevel& target) const
{
    return TheSession().IsClient() &&
           (target.Find<ToldToLatecomers>() || (!AutoPlay && target.Find<LevelEditorBaseTrigger>()));
}

LevelEditorAnimation::Keys LevelEditorAnimation::dueKeys(const AnimatedStringTrack& track) const
{
    Keys keys;
    if (_isPlaying)
        track.WriteAllValuesToBuffer(_lastFrameRendered, _currentFrame, keys);
    else if (const AnimatedStringKeyframe* key = track.GetValueOn(_currentFrame))
        keys.push_back(key);
    return keys;
}

void LevelEditorAnimation::animateRobot(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const
{
    PlayAnimationOnCharacter* robot = target.Find<PlayAnimationOnCharacter>();
    if (!robot)
        return;
    const bool isUpper = track.PropertyType == AnimatedPropertyType::PlayUpperAnimation;
    const bool isPreview = !_isPlaying && GameModeManager::IsInLevelEditor();
    if (!isPreview)
    {
        const AnimatedStringKeyframe* latest = _isPlaying ? nullptr : track.GetValueBeforeOrOn(_currentFrame);
        for (const AnimatedStringKeyframe* key : latest ? Keys{latest} : dueKeys(track))
            isUpper ? robot->PlayUpperAnimation(key->Value) : robot->PlayLegsAnimation(key->Value);
    }
    else if (const AnimatedStringKeyframe* key = track.GetValueBeforeOrOn(_currentFrame))
    {
        const float seconds = secondsSince(*key);
        isUpper ? robot->RenderUpperAnimationFrame(key->Value, seconds)
                : robot->RenderLowerAnimationFrame(key->Value, seconds);
    }
    else
        robot->SetToIdleAnimationLevelEditorPreview();
}

void LevelEditorAnimation::playSounds(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const
{
    LevelEditorPlaySound* player = CacheManager::GetPlaySound(target.Self());
    if (!player || !_isPlaying)
        return;
    // A preview that starts in the middle of a sound plays the rest of it.
    if (!_hasShownFrame && GameModeManager::IsInLevelEditor())
    {
        if (const AnimatedStringKeyframe* key = track.GetValueBeforeOrOn(_currentFrame);
            key && LevelEditorAnimationManager::GetDurationForPlaySoundKeyframe(key->Value, track) > secondsSince(*key))
            player->PlaySound(key->Value, secondsSince(*key));
        return;
    }
    for (const AnimatedStringKeyframe* key : dueKeys(track))
        if (!isPast(*key))
            player->PlaySound(key->Value, 0);
}

void LevelEditorAnimation::speak(const AnimatedStringTrack& track, ObjectPlacedInLevel& target)
{
    const AnimatedStringKeyframe* key = _isPlaying ? track.GetLatestValue(_lastFrameRendered, _currentFrame) : nullptr;
    if (!key || key->Value.empty() || isPast(*key))
        return;
    if (track.PropertyType == AnimatedPropertyType::Speak)
    {
        if (PlayRealtimeSpeech* speech = target.Find<PlayRealtimeSpeech>())
            speech->Speak(key->Value);
    }
    else if (PlaySpeechSequence* sequence = target.Find<PlaySpeechSequence>())
    {
        const AnimatedStringKeyframe* upcoming = track.GetKeyframeAfter(_currentFrame);
        sequence->PlaySentenceFromKeyframeData(key->Value, upcoming ? upcoming->Value : "", *this);
    }
}

float LevelEditorAnimation::secondsSince(const AnimatedStringKeyframe& key) const
{
    return static_cast<float>((_currentFrame - key.Frame) / samplesPerSecond);
}

bool LevelEditorAnimation::isPast(const AnimatedStringKeyframe& key) const
{
    constexpr double justNow = 0.5 * samplesPerSecond;
    const double lastRound = key.Frame > _currentFrame ? _maxFrame : 0;
    const double now = Looping ? _currentFrame + lastRound : _passed; // it may have ended long ago
    return _isCatchingUp || (TheSession().IsClient() && !IgnoreTimeScale && now - key.Frame > justNow);
}

// --- Robots that are released ---

void LevelEditorAnimation::releaseRobots()
{
    for (const auto& track : _tracks)
    {
        ObjectPlacedInLevel* target =
            _isPlaying && isTransform(*track) && !track->IsDisabled() ? track->GetTargetObject() : nullptr;
        ICharacterReference* reference = target ? target->Find<ICharacterReference>() : nullptr;
        const Character* robot = reference ? reference->GetCharacter() : nullptr;
        if (!robot)
            continue;
        const AIController* ai = robot->Find<AIController>();
        const PlayerInputController* player = robot->Find<PlayerInputController>();
        if (!(ai && ai->IsEnabled()) && !(player && player->IsEnabled()))
            continue;
        track->SetDisabled(true);
        if (std::erase(_moved, Ref<ObjectPlacedInLevel>(target)) > 0)
            target->OnAnimationStopped(this);
    }
}

} // namespace tarnwick
