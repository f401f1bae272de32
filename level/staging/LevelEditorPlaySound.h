#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class LevelEditorAnimation;
class WorldAudioSource;

/// Plays the sounds that the keys of an animation name.
class LevelEditorPlaySound : public Component, public IDropdownOptions
{
public:
    std::string AudioClipName;
    /// Heard alike everywhere, in place of from here.
    bool IsGlobal = false;
    float MaxDistanceMultiplier = 1;
    float Pitch = 1;

    static void Describe(TypeOf<LevelEditorPlaySound>& type);

    /// A sound, a track or a sound with several takes; begins so many seconds into it.
    void PlaySound(const std::string& audioClipName, float startTime);
    /// If it still plays.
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
