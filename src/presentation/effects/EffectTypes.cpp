/*
 * Adds the component classes of the included effect headers to a Types registry in a single call.
 * A new behaviour needs both its header included above and its name in one of the lists.
 * MoveLocalToZero and PlaySoundOnHitGround are not added here; the first is created in code by its
 * own Into.
 */
#include "presentation/effects/EffectTypes.h"
#include "presentation/effects/CreateParticlesOnDeath.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "presentation/effects/DestroyOnLevelCleanup.h"
#include "presentation/effects/Fidgets.h"
#include "presentation/effects/Followers.h"
#include "presentation/effects/LightEffects.h"
#include "presentation/effects/LightExplosion.h"
#include "presentation/effects/MaterialEffects.h"
#include "presentation/effects/Randomisers.h"
#include "presentation/effects/ScrollMaterial.h"
#include "presentation/effects/Starters.h"
#include "presentation/effects/TriggeredVFX.h"

namespace tarnwick
{

void AddEffectTypes(Types& types)
{
    types.Add<DestroyAfterWait>();
    types.Add<DestroyOnLevelCleanup>();
    // Add takes several types at once. These four share the header Fidgets.h, so an addition there
    // belongs in this call.
    types.Add<Rotate, Vibrate, Hover_Float_Bounce, ThrowRandom>();
    types.Add<KeepRotation, FaceTowardsCamera, Billboard_LookAtCamera, RocketPositionDiffRotator,
              SynchTransformPosition, SynchCameraFieldOfView>();
    types.Add<Light_FadeIn_Intensity, Light_Flicker>();
    types.Add<LightExplosion>();
    types.Add<Tex_Tile, Tex_TileY, TimeControllerSTARMAP, DimNearCamera, PS4BodyCubeMaterialFix>();
    types.Add<Randomize_Mesh, Randomize_Scale, SetAnimatorRandomValue>();
    types.Add<ScrollMaterial>();
    types.Add<TriggeredVFX, UIVFXSpawner, CreateParticlesOnDeath>();
    types.Add<PlayPS_OnEnable, PS_Emission_ParentScale, ActivateObjectsOnStart, HideObjectAnimatorCallback, Floor>();
}

} // namespace tarnwick
