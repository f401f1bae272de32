/*
 * Adds three behaviours to the caller's registry in one call; another needs its include and a
 * place in that list.
 */
#include "presentation/effects/EffectTypes.h"
#include "presentation/effects/CameraRotateToTarget.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/effects/Rotator.h"

namespace tarnwick
{

void AddPresentationEffectTypes(Types& types) { types.Add<CameraRotateToTarget, MoveLocalToZero, Rotator>(); }

} // namespace tarnwick
