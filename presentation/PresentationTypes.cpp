#include "presentation/PresentationTypes.h"
#include "presentation/AudienceManager.h"
#include "presentation/PhotoManager.h"
#include "presentation/SpeechAudioManager.h"
#include "presentation/effects/CameraRotateToTarget.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "presentation/effects/Rotator.h"

namespace tarnwick
{

void AddPresentationTypes(Types& types)
{
    types.Add<AudienceManager>();
    types.Add<PhotoManager, SpeechAudioManager, PlaySoundOnHitGround, CameraRotateToTarget, MoveLocalToZero, Rotator>();
}

} // namespace tarnwick
