#include "level/timeline/TimelineTypes.h"
#include "level/staging/AnimatedTimeScaleSetter.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/staging/PlayAnimationOnCharacter.h"
#include "level/staging/PlayRealtimeSpeech.h"
#include "level/staging/PlayerAnimator.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

void AddTimelineTypes(Types& types)
{
    types.Add<LevelEditorAnimationManager, LevelEditorAnimation>();
    types.Add<AnimatedVector3Track, AnimatedVector3ChildTrack, AnimatedFloatTrack, AnimatedBoolTrack,
              AnimatedStringTrack, AnimatedTracksFolder>();
    types.Add<AnimatedVector3Keyframe, AnimatedFloatKeyframe, AnimatedBoolKeyframe, AnimatedStringKeyframe>();
    types.Add<AnimatedTimeScaleSetter, LevelEditorCinematicCamera, LevelEditorPlaySound, PlayAnimationOnCharacter,
              PlayRealtimeSpeech, PlayerAnimator, PlayerLookAtTarget>();
}

} // namespace tarnwick
