#pragma once
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

/// Plays the game's short sounds and its music.
///
/// Sounds play at a position, on an object, or everywhere. The more sounds are playing, the closer to the camera a new
/// one must be to start. Nothing starts once MAX_SOUNDS_PLAYING are playing, and at most three sounds of the same kind
/// start in one frame. For a sound that is refused, the functions return null; it is not queued or retried. Given a
/// list, they pick one at random.
///
/// Only one music track plays at a time. Another track can override it for a while; then the first one resumes where it
/// was. The music gets quieter while somebody speaks.
class AudioManager : public Singleton<AudioManager>
{
public:
    static constexpr int MAX_SOUNDS_PLAYING = 35;
    /// If more sounds than this are playing, new ones farther than 80 (NOTCLOSE) or 160 (DISTANT) from the camera's
    /// focus do not start.
    static constexpr int MAX_SOUNDS_PLAYING_FOR_NOTCLOSE = 25;
    static constexpr int MAX_SOUNDS_PLAYING_FOR_DISTANT = 18;
    static constexpr int MAX_SOUNDS_PLAYING_FOR_LOWPRIORITY = 17;
    static constexpr int NUM_REAL_VOICES = 32;
    static constexpr int NUM_VIRTUAL_VOICES = 64;

    /// Copies of WorldAudioSource: the first pool is for sounds in the world, the second for sounds that are equally
    /// loud everywhere.
    PooledTemplate WorldAudioSourcePool, GlobalAudioSourcePool;
    Ref<SoundSource> MusicAudioSource;
    /// AudioManager only sets their volume.
    std::vector<Ref<SoundSource>> CommentatorAudioSources;
    std::string DefaultMusicMixerGroup;

    static void Describe(TypeOf<AudioManager>& type);
    /// Applies the volume settings, and follows their changes from now on.
    void Initialize();

    // Sounds. `delay` and `startTime` are in seconds.
    WorldAudioSource* PlayClipAtPosition(const AudioClipDefinition& clip, const Vector3& position, float delay = 0,
                                         bool loop = false, float maxDistanceMultiplier = 1, float pitchMultiplier = 1,
                                         float startTime = 0);
    WorldAudioSource* PlayClipAtPosition(const std::vector<AudioClipDefinition>& clips, const Vector3& position,
                                         float delay = 0, bool loop = false, float maxDistanceMultiplier = 1,
                                         float pitchMultiplier = 1, float startTime = 0);
    /// The sound follows `targetTransform`.
    WorldAudioSource* PlayClipAtTransform(const AudioClipDefinition& clip, Object& targetTransform, float delay = 0,
                                          bool loop = false, float maxDistanceMultiplier = 1, float pitchMultiplier = 1,
                                          float startTime = 0);
    WorldAudioSource* PlayClipAtTransform(const std::vector<AudioClipDefinition>& clips, Object& targetTransform,
                                          float delay = 0, bool loop = false, float maxDistanceMultiplier = 1,
                                          float pitchMultiplier = 1, float startTime = 0);
    WorldAudioSource* PlayClipGlobal(const AudioClipDefinition& clip, float delay = 0, bool loop = false,
                                     float pitchMultiplier = 1, float startTime = 0);
    WorldAudioSource* PlayClipGlobal(const std::vector<AudioClipDefinition>& clips, float delay = 0,
                                     float pitchMultiplier = 1, float startTime = 0);

    int GetNumSoundsPlaying() const;
    /// False if so many sounds are playing that unimportant ones should be skipped.
    bool ShouldPlayLowPrioritySound() const;
    bool ShouldPlaySound(const Vector3& position, bool loop) const;
    static void ResetSettingsForRealAndVirtualVoices();

    // Music. Does nothing if that track is already playing.
    void PlayMusicClip(const std::shared_ptr<Sound>& clip, const std::string& mixerGroup,
                       bool clearSavedFromOverride = true, bool looping = true);
    void PlayMusicClip(const AudioClipDefinition& clip, bool clearSavedFromOverride = true, bool looping = true);
    void PlayMusicClip(const std::vector<AudioClipDefinition>& clips);
    /// Cannot be cancelled.
    void WaitThenPlayMusic(const AudioClipDefinition& clip, float waitTime);
    /// Plays this track until RestoreMusic. Overrides do not nest.
    void OverrideMusicClip(const AudioClipDefinition& audioClipDefinition);
    void RestoreMusic();
    /// Mutes the track, which keeps running.
    void StopMusic();
    /// Lasts until the settings change, a fade starts or another track plays.
    void SetMusicVolume(float volume);
    /// Fade the current track. Durations are in game time.
    void FadeInMusic(float fadeDuration);
    /// Then plays `next`, unless other music has begun by then.
    void FadeOutMusic(float fadeDuration, const AudioClipDefinition& next = {});
    void PlayCombatMusic();
    /// False if the music was stopped or has faded out.
    bool IsMusicPlaying() const;

    // Play a sound by its name in the library. The returned source belongs to the caller only while it plays.
    SoundSource* PlayAt(const std::string& sound, const Vector3& position, float distance = 1, float pitch = 1);
    SoundSource* PlayOn(const std::string& sound, Object& on, float distance = 1, float pitch = 1);

    void OnFrame() override;

private:
    static constexpr double NoFade = -1;
    WorldAudioSource* play(PooledTemplate& pool, const AudioClipDefinition& clip, Object* target,
                           const Vector3& position, float delay, bool loop, float maxDistanceMultiplier,
                           float pitchMultiplier, float startTime);
    template <class Play>
    SoundSource* playNamed(const std::string& sound, Play&& play);
    void refreshVolumes();
    void fadeMusic();
    void giveWayToSpeech();
    /// True if too many sounds of this kind have already started in this frame. One more would only be louder.
    bool isOneTooMany(const Sound& clip);

    std::shared_ptr<Sound> _musicSavedFromOverride;
    float _musicSavedFromOverrideTime = 0;
    double _musicFadeOutStartTime = NoFade;
    float _musicFadeOutDuration = -1;
    AudioClipDefinition _musicAfterFadeOut;
    double _musicFadeInStartTime = NoFade;
    float _musicFadeInDuration = -1;
    float _shareBehindSpeech = 1;
    std::map<std::string, int> _begunInFrame;
    int64_t _frame = -1;
};

} // namespace tarnwick
