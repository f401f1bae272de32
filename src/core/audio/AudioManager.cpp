#include "core/audio/AudioManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/PointOfView.h"
#include "core/foundation/GameRules.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"

namespace tarnwick
{

namespace
{
/// While time stands still, engines, saws and alarms are silent.
void silenceLoopsDuringPause(const SoundSource& music)
{
    for (const Ref<SoundSource>& source : App::Current().Get<Audio>().Playing())
        if (source && source.Get() != &music)
            source->IsMuted = source->Loops && Time().Scale == 0;
}
} // namespace

void AudioManager::Describe(TypeOf<AudioManager>& type)
{
    type.Field("WorldAudioSourcePool", &AudioManager::WorldAudioSourcePool);
    type.Field("GlobalAudioSourcePool", &AudioManager::GlobalAudioSourcePool);
    type.Field("MusicAudioSource", &AudioManager::MusicAudioSource);
    type.Field("CommentatorAudioSources", &AudioManager::CommentatorAudioSources);
    type.Field("DefaultMusicMixerGroup", &AudioManager::DefaultMusicMixerGroup);
}

void AudioManager::Initialize()
{
    AudioLibrary::Load(); // in case the program started directly in a game
    refreshVolumes();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> change :
         {GlobalEvents::SoundVolumeChanged, GlobalEvents::MusicVolumeChanged, GlobalEvents::CommentatorVolumeChanged})
        events.AddEventListener(change, this, &AudioManager::refreshVolumes);
    _musicFadeInStartTime = _musicFadeOutStartTime = NoFade;
}

// Sounds.

int AudioManager::GetNumSoundsPlaying() const
{
    return WorldAudioSourcePool.GetNumActiveObjects() + GlobalAudioSourcePool.GetNumActiveObjects();
}

bool AudioManager::ShouldPlayLowPrioritySound() const
{
    return GetNumSoundsPlaying() < MAX_SOUNDS_PLAYING_FOR_LOWPRIORITY;
}

bool AudioManager::ShouldPlaySound(const Vector3& position, bool loop) const
{
    constexpr float close = 80, distant = 160;
    const int playing = GetNumSoundsPlaying();
    if (playing >= MAX_SOUNDS_PLAYING)
        return false;
    if (loop || playing <= MAX_SOUNDS_PLAYING_FOR_DISTANT)
        return true;
    const PointOfView* view = Above<PointOfView>();
    return (view ? view->GetDistanceToCameraFocus(position) : position.Length()) <=
           (playing > MAX_SOUNDS_PLAYING_FOR_NOTCLOSE ? close : distant);
}

bool AudioManager::isOneTooMany(const Sound& clip)
{
    constexpr int mostOfAKind = 3;
    if (std::exchange(_frame, Time().FrameCount) != Time().FrameCount)
        _begunInFrame.clear();
    // Takes of the same sound are the same kind: Clang, Clang-2.
    const size_t take = clip.Path.rfind('-');
    return !clip.Path.empty() && ++_begunInFrame[clip.Path.substr(0, take)] > mostOfAKind;
}

WorldAudioSource* AudioManager::play(PooledTemplate& pool, const AudioClipDefinition& clip, Object* target,
                                     const Vector3& position, float delay, bool loop, float maxDistanceMultiplier,
                                     float pitchMultiplier, float startTime)
{
    constexpr float loud = 40; // sounds farther away do not count towards the limit per frame
    const bool isNear = (position - Self().Position()).Length() < loud;
    if (!loop && delay <= 0 && clip.Clip && isNear && isOneTooMany(*clip.Clip))
        return nullptr;
    Object& object = *pool.InstantiateNewObject();
    object.SetActive(false); // so that it appears at the new position instead of flying there from the old one
    object.SetPosition(position);
    object.SetActive(true);
    WorldAudioSource& source = *object.Find<WorldAudioSource>();
    source.Initialize(target, clip, delay, loop, maxDistanceMultiplier, pitchMultiplier, startTime);
    return &source;
}

WorldAudioSource* AudioManager::PlayClipAtPosition(const AudioClipDefinition& clip, const Vector3& position,
                                                   float delay, bool loop, float maxDistanceMultiplier,
                                                   float pitchMultiplier, float startTime)
{
    if (!ShouldPlaySound(position, loop))
        return nullptr;
    return play(WorldAudioSourcePool, clip, nullptr, position, delay, loop, maxDistanceMultiplier, pitchMultiplier,
                startTime);
}

WorldAudioSource* AudioManager::PlayClipAtPosition(const std::vector<AudioClipDefinition>& clips,
                                                   const Vector3& position, float delay, bool loop,
                                                   float maxDistanceMultiplier, float pitchMultiplier, float startTime)
{
    if (clips.empty() || GetNumSoundsPlaying() >= MAX_SOUNDS_PLAYING)
        return nullptr;
    return PlayClipAtPosition(Chance().Pick(clips), position, delay, loop, maxDistanceMultiplier, pitchMultiplier,
                              startTime);
}

WorldAudioSource* AudioManager::PlayClipAtTransform(const AudioClipDefinition& clip, Object& targetTransform,
                                                    float delay, bool loop, float maxDistanceMultiplier,
                                                    float pitchMultiplier, float startTime)
{
    const Vector3 position = targetTransform.Position();
    if (!ShouldPlaySound(position, loop))
        return nullptr;
    return play(WorldAudioSourcePool, clip, &targetTransform, position, delay, loop, maxDistanceMultiplier,
                pitchMultiplier, startTime);
}

WorldAudioSource* AudioManager::PlayClipAtTransform(const std::vector<AudioClipDefinition>& clips,
                                                    Object& targetTransform, float delay, bool loop,
                                                    float maxDistanceMultiplier, float pitchMultiplier, float startTime)
{
    if (clips.empty())
        return nullptr;
    return PlayClipAtTransform(Chance().Pick(clips), targetTransform, delay, loop, maxDistanceMultiplier,
                               pitchMultiplier, startTime);
}

WorldAudioSource* AudioManager::PlayClipGlobal(const AudioClipDefinition& clip, float delay, bool loop,
                                               float pitchMultiplier, float startTime)
{
    if (GetNumSoundsPlaying() >= MAX_SOUNDS_PLAYING)
        return nullptr;
    return play(GlobalAudioSourcePool, clip, nullptr, Self().Position(), delay, loop, 1, pitchMultiplier, startTime);
}

WorldAudioSource* AudioManager::PlayClipGlobal(const std::vector<AudioClipDefinition>& clips, float delay,
                                               float pitchMultiplier, float startTime)
{
    return clips.empty() ? nullptr : PlayClipGlobal(Chance().Pick(clips), delay, false, pitchMultiplier, startTime);
}

void AudioManager::ResetSettingsForRealAndVirtualVoices()
{
    Audio& audio = App::Current().Get<Audio>();
    Log& log = TheLog();
    if (audio.RealVoices == NUM_REAL_VOICES && audio.VirtualVoices == NUM_VIRTUAL_VOICES)
    {
        log.Message("ResetSettingsForRealAndVirtualVoices no change required!");
        return;
    }
    log.Message("ResetSettingsForRealAndVirtualVoices changing from " + std::to_string(audio.RealVoices) + ", " +
                std::to_string(audio.VirtualVoices) + " to " + std::to_string(NUM_REAL_VOICES) + ", " +
                std::to_string(NUM_VIRTUAL_VOICES));
    audio.RealVoices = NUM_REAL_VOICES;
    audio.VirtualVoices = NUM_VIRTUAL_VOICES;
    log.Message("ResetSettingsForRealAndVirtualVoices done!");
}

template <class Play>
SoundSource* AudioManager::playNamed(const std::string& sound, Play&& play)
{
    const AudioLibrary& library = *AudioLibrary::Instance();
    WorldAudioSource* source = nullptr;
    if (const auto* takes = library.GetAudioClips(sound))
        source = play(*takes);
    else if (const auto* clip = library.GetAudioClip(sound))
        source = play(*clip);
    else
        TheLog().Warning("The library has no sound '" + sound + "'");
    return source ? source->Self().Find<SoundSource>() : nullptr;
}

SoundSource* AudioManager::PlayAt(const std::string& sound, const Vector3& position, float distance, float pitch)
{
    return playNamed(sound,
                     [&](const auto& clip) { return PlayClipAtPosition(clip, position, 0, false, distance, pitch); });
}

SoundSource* AudioManager::PlayOn(const std::string& sound, Object& on, float distance, float pitch)
{
    return playNamed(sound, [&](const auto& clip) { return PlayClipAtTransform(clip, on, 0, false, distance, pitch); });
}

// Music.

void AudioManager::PlayMusicClip(const std::shared_ptr<Sound>& clip, const std::string& mixerGroup,
                                 bool clearSavedFromOverride, bool looping)
{
    SoundSource& music = *MusicAudioSource;
    if (!clip || (music.Clip == clip && !music.IsMuted))
        return;
    music.Stop();
    music.Clip = clip;
    music.IsMuted = false;
    music.Loops = looping;
    music.Group = mixerGroup.empty() ? DefaultMusicMixerGroup : mixerGroup;
    music.SetClipTime(0);
    music.Play();
    _musicFadeOutStartTime = NoFade;
    refreshVolumes();
    if (clearSavedFromOverride)
        _musicSavedFromOverride = nullptr;
}

void AudioManager::PlayMusicClip(const AudioClipDefinition& clip, bool clearSavedFromOverride, bool looping)
{
    PlayMusicClip(clip.Clip, clip.MixerGroup, clearSavedFromOverride, looping);
}

void AudioManager::PlayMusicClip(const std::vector<AudioClipDefinition>& clips)
{
    const bool playsOne =
        !MusicAudioSource->IsMuted && std::ranges::any_of(clips, [&](const AudioClipDefinition& each)
                                                          { return each.Clip == MusicAudioSource->Clip; });
    if (!clips.empty() && !playsOne)
        PlayMusicClip(Chance().Pick(clips));
}

void AudioManager::WaitThenPlayMusic(const AudioClipDefinition& clip, float waitTime)
{
    auto wait = [](AudioManager& self, AudioClipDefinition clip, float waitTime) -> Routine
    {
        co_await Seconds(waitTime);
        self.PlayMusicClip(clip);
    };
    Start(wait(*this, clip, waitTime));
}

void AudioManager::OverrideMusicClip(const AudioClipDefinition& audioClipDefinition)
{
    if (!MusicAudioSource->IsMuted)
    {
        _musicSavedFromOverride = MusicAudioSource->Clip;
        _musicSavedFromOverrideTime = static_cast<float>(MusicAudioSource->ClipTime());
    }
    PlayMusicClip(audioClipDefinition, false);
}

void AudioManager::RestoreMusic()
{
    std::shared_ptr<Sound> saved = std::exchange(_musicSavedFromOverride, nullptr);
    if (!saved)
    {
        StopMusic();
        return;
    }
    constexpr double beforeEnd = 1;
    SoundSource& music = *MusicAudioSource;
    music.Stop();
    music.Clip = saved;
    music.SetClipTime(std::max(0.0, std::min<double>(_musicSavedFromOverrideTime, saved->Length() - beforeEnd)));
    music.Play();
}

void AudioManager::StopMusic() { MusicAudioSource->IsMuted = true; }

void AudioManager::SetMusicVolume(float volume) { MusicAudioSource->Volume = volume; }

void AudioManager::FadeInMusic(float fadeDuration)
{
    if (fadeDuration <= 0)
        return;
    _musicFadeInStartTime = Time().Now;
    _musicFadeInDuration = fadeDuration;
    _musicFadeOutStartTime = NoFade;
}

void AudioManager::FadeOutMusic(float fadeDuration, const AudioClipDefinition& next)
{
    if (fadeDuration <= 0)
        return;
    _musicFadeOutStartTime = Time().Now;
    _musicFadeOutDuration = fadeDuration;
    _musicAfterFadeOut = next;
    _musicFadeInStartTime = NoFade;
}

void AudioManager::PlayCombatMusic()
{
    const AudioLibrary& library = *AudioLibrary::Instance();
    if (const GameRules* rules = Above<GameRules>(); rules && rules->UseChapter3CombatMusic())
        PlayMusicClip(library.Chapter3CombatMusic);
    else
        PlayMusicClip(library.CombatMusic);
}

bool AudioManager::IsMusicPlaying() const
{
    return MusicAudioSource->IsPlaying() && !MusicAudioSource->IsMuted && MusicAudioSource->Volume > 0;
}

void AudioManager::refreshVolumes()
{
    const SettingsManager& settings = *SettingsManager::Instance();
    App::Current().Get<Audio>().MasterVolume = settings.GetSoundVolume();
    SetMusicVolume(settings.GetMusicVolume());
    for (const Ref<SoundSource>& commentator : CommentatorAudioSources)
        commentator->Volume = settings.GetCommentatorVolume();
}

void AudioManager::fadeMusic()
{
    const double now = Time().Now;
    const auto full = [] { return SettingsManager::Instance()->GetMusicVolume(); };
    /// Returns the progress from 0 to 1, and ends the fade when it is complete.
    auto advance = [&](double& start, float duration)
    {
        const double way = (now - start) / duration;
        if (way > 1)
            start = NoFade;
        return static_cast<float>(std::min(way, 1.0));
    };
    if (_musicFadeInStartTime != NoFade)
        SetMusicVolume(full() * advance(_musicFadeInStartTime, _musicFadeInDuration));
    if (_musicFadeOutStartTime == NoFade)
        return;
    SetMusicVolume(full() * (1 - advance(_musicFadeOutStartTime, _musicFadeOutDuration)));
    if (_musicFadeOutStartTime == NoFade)
        PlayMusicClip(std::exchange(_musicAfterFadeOut, {}));
}

void AudioManager::giveWayToSpeech()
{
    constexpr float behind = 0.3f, secondsBack = 0.15f, secondsForth = 0.8f;
    Audio& audio = App::Current().Get<Audio>();
    const float audible = 0.1f * audio.MasterVolume;
    const bool isSomebodyHeard =
        std::ranges::any_of(audio.Playing(), [&](const Ref<SoundSource>& source)
                            { return source && source->Group == "Speech" && source->HeardVolume() > audible; });
    const float step = Time().UnscaledDelta * (1 - behind) / (isSomebodyHeard ? -secondsBack : secondsForth);
    _shareBehindSpeech = std::clamp(_shareBehindSpeech + step, behind, 1.0f);
    for (const std::string& group : {DefaultMusicMixerGroup, std::string("Effects"), std::string()})
        audio.SetGroupVolume(group, _shareBehindSpeech);
}

void AudioManager::OnFrame()
{
    fadeMusic();
    giveWayToSpeech();
    silenceLoopsDuringPause(*MusicAudioSource);
    // The listener is on this object.
    const PointOfView* view = Above<PointOfView>();
    if (Camera* camera = view ? view->GetMainCamera() : Camera::Main())
        Self().SetPose(camera->Self().Drawn().Origin, camera->Self().Rotation());
}

} // namespace tarnwick
