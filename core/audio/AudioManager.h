#pragma once
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

/// Plays every short sound of the game, and its music.
///
/// Sounds: at a place, on an object, or everywhere. The more there are, the nearer one must be to start; with
/// MAX_SOUNDS_PLAYING nothing starts, and no more than three of a kind do in one frame. A refused one is null, nothing
/// else: it is neither kept nor tried again. Of a list, one is picked by chance.
///
/// Music: one track at a time. Another one may take its place for a while, and it goes on where it was. It steps back
/// while somebody speaks.
class AudioManager : public Singleton<AudioManager>
{
public:
    static constexpr int MAX_SOUNDS_PLAYING = 35;
    /// With more than these, sounds farther than 80, or 160, from the focus of the camera do not start.
    static constexpr int MAX_SOUNDS_PLAYING_FOR_NOTCLOSE = 25;
    static constexpr int MAX_SOUNDS_PLAYING_FOR_DISTANT = 18;
    static constexpr int MAX_SOUNDS_PLAYING_FOR_LOWPRIORITY = 17;
    static constexpr int NUM_REAL_VOICES = 32;
    static constexpr int NUM_VIRTUAL_VOICES = 64;

    /// Of WorldAudioSource: for sounds in the world, and for those heard alike everywhere.
    PooledTemplate WorldAudioSourcePool, GlobalAudioSourcePool;
    Ref<SoundSource> MusicAudioSource;
    /// Only their volume is set here.
    std::vector<Ref<SoundSource>> CommentatorAudioSources;
    std::string DefaultMusicMixerGroup;

    static void Describe(TypeOf<AudioManager>& type);
    /// Follows the volumes of the settings from now on.
    void Initialize();

    // Sounds. Delay and start time are in seconds.
    WorldAudioSource* PlayClipAtPosition(const AudioClipDefinition& clip, const Vector3& position, float delay = 0,
                                         bool loop = false, float maxDistanceMultiplier = 1, float pitchMultiplier = 1,
                                         float startTime = 0);
    WorldAudioSource* PlayClipAtPosition(const std::vector<AudioClipDefinition>& clips, const Vector3& position,
                                         float delay = 0, bool loop = false, float maxDistanceMultiplier = 1,
                                         float pitchMultiplier = 1, float startTime = 0);
    /// The sound follows the target.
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
    /// Asked before sounds that nobody would miss.
    bool ShouldPlayLowPrioritySound() const;
    bool ShouldPlaySound(const Vector3& position, bool loop) const;
    static void ResetSettingsForRealAndVirtualVoices();

    // Music. One that plays already goes on undisturbed when it is asked for again.
    void PlayMusicClip(const std::shared_ptr<Sound>& clip, const std::string& mixerGroup,
                       bool clearSavedFromOverride = true, bool looping = true);
    void PlayMusicClip(const AudioClipDefinition& clip, bool clearSavedFromOverride = true, bool looping = true);
    void PlayMusicClip(const std::vector<AudioClipDefinition>& clips);
    /// Cannot be called back.
    void WaitThenPlayMusic(const AudioClipDefinition& clip, float waitTime);
    /// Until RestoreMusic. Several do not nest.
    void OverrideMusicClip(const AudioClipDefinition& audioClipDefinition);
    void RestoreMusic();
    /// The track runs on in silence.
    void StopMusic();
    /// Until the settings change, a fade or another track.
    void SetMusicVolume(float volume);
    /// These fade what plays, in game time.
    void FadeInMusic(float fadeDuration);
    void FadeOutMusic(float fadeDuration);
    void PlayCombatMusic();

    // By their names in the library. The source is the caller's only as long as it plays.
    SoundSource* PlayAt(const std::string& sound, const Vector3& position, float distance = 1, float pitch = 1);
    SoundSource* PlayOn(const std::string& sound, Object& on, float distance = 1, float pitch = 1);

    void OnFrame() override;
    void OnDestroyed() override;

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
    /// So many of one kind begin in this frame that another would only be louder.
    bool isOneTooMany(const Sound& clip);

    std::shared_ptr<Sound> _musicSavedFromOverride;
    float _musicSavedFromOverrideTime = 0;
    double _musicFadeOutStartTime = NoFade;
    float _musicFadeOutDuration = -1;
    double _musicFadeInStartTime = NoFade;
    float _musicFadeInDuration = -1;
    float _shareBehindSpeech = 1;
    std::map<std::string, int> _begunInFrame;
    int64_t _frame = -1;
};

} // namespace tarnwick
