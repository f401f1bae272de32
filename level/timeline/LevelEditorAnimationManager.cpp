#include "level/timeline/LevelEditorAnimationManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/util/CacheManager.h"
#include "engine/audio/Sound.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/timeline/AnimatedPropertyTrack.h"

namespace tarnwick
{

float LevelEditorAnimationManager::GetDurationForPlaySoundKeyframe(const std::string& clipName,
                                                                   const AnimatedPropertyTrack& track)
{
    const AudioClipDefinition* clip = AudioLibrary::Instance()->GetAudioClip(clipName);
    const ObjectPlacedInLevel* target = track.GetTargetObject();
    const LevelEditorPlaySound* player = target ? CacheManager::GetPlaySound(target->Self()) : nullptr;
    return clip && clip->Clip && player ? clip->Clip->Length() / std::max(0.1f, player->Pitch) : -1;
}

} // namespace tarnwick
