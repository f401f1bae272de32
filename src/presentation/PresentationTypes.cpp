#include "presentation/PresentationTypes.h"
#include "presentation/city/IntroWreckingBall.h"
#include "presentation/city/SpeedingBuildings.h"
#include "presentation/city/TravelingObjectPool.h"
#include "presentation/effects/CameraRotateToTarget.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "presentation/effects/Rotator.h"
#include "presentation/photo/FlyingCameraController.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/photo/TextureExporters.h"
#include "presentation/photo/TransparentScreenshotter.h"
#include "presentation/speech/SpeechTypes.h"

namespace tarnwick
{

void AddPresentationTypes(Types& types)
{
    types.Add<SpeedingBuilding, SpeedingBuildingContainer, CityTraffic, TravelingObjectPool, IntroWreckingBall>();
    types.Add<PhotoManager, HideInPhotoMode, FlyingCameraController, TransparentScreenshotter,
              TransparentBackgroundShotController, TextureGrayscaleExporter, TextureColorSwapExporter>();
    types.Add<PlaySoundOnHitGround, CameraRotateToTarget, MoveLocalToZero, Rotator>();
    AddSpeechTypes(types);
}

} // namespace tarnwick
