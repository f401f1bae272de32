#include "presentation/PresentationTypes.h"
#include "presentation/AudienceManager.h"
#include "presentation/PhotoManager.h"
#include "presentation/effects/CameraRotateToTarget.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "presentation/effects/Rotator.h"
#include "presentation/speech/SpeechTypes.h"

namespace tarnwick
{

void AddPresentationTypes(Types& types)
{
    types.Add<AudienceManager>();
    types.Add<PhotoManager, PlaySoundOnHitGround, CameraRotateToTarget, MoveLocalToZero, Rotator>();
    AddSpeechTypes(types);
}

} // namespace tarnwick
