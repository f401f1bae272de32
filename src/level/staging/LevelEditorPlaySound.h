#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class LevelEditorAnimation;
class WorldAudioSource;

/// Plays the sounds named by the keys of an animation.
class LevelEditorPlaySound : public Component, public IDropdownOptions
{
public:
    std::string AudioClipName;
    /// Equally loud everywhere, instead of coming from this object.
    bool IsGlobal = false;
    float MaxDistanceMultiplier = 1;
    float Pitch = 1;

    static void Describe(TypeOf<LevelEditorPlaySound>& type);

    /// Plays a sound, a music track, or one of several takes of a sound, starting `startTime` seconds into it.
    void PlaySound(const std::string& audioClipName, float startTime);
    /// Does nothing if it has already ended.
    void StopLastSoundPlayed();

    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override;
    bool HasDropDownForValue(const std::string&) override { return true; }

    void OnStarted() override;

private:
    void showKeyOfFrame();
    void onValueChanged(const std::string& fieldName);
    void onAnimationStopped(LevelEditorAnimation*) { StopLastSoundPlayed(); }

    Ref<WorldAudioSource> _latestSoundPlayed;
};

} // namespace tarnwick
