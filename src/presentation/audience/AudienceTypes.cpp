/*
 * Registers the audience's component types with the given Types: first the manager, the seat lines
 * and the spawn carrier, then the parts used for cheering, and last the matrix transformers. A new
 * component type of the audience needs an entry in one of these lists to be registered along with
 * them.
 */
#include "presentation/audience/AudienceTypes.h"
#include "presentation/audience/AudienceCheerAnimator.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/audience/AudienceMatrixTransformers.h"
#include "presentation/audience/AudienceRoot.h"
#include "presentation/audience/AudienceRoot2019.h"
#include "presentation/audience/AudienceSections.h"
#include "presentation/audience/AudienceSpawnEnemyAnimator.h"

namespace tarnwick
{

void AddAudienceTypes(Types& types)
{
    types.Add<AudienceManager, AudienceRoot2019, AudiencePlacementLine, AudienceSpawnEnemyAnimator>();
    types.Add<AudienceRoot, AudienceRow, AudienceSectionStatic, AudienceSectionAnimated, AudienceCheerAnimator>();
    types.Add<AudienceMatrixTransformer, PerlinNoiseAudienceMatrixTransformer, WaveAudienceMatrixTransformer,
              LookAtPointAudienceTransformMatrix, LookAtPlayerAudienceMatrixTransformer,
              LookAtRandomRobotAudienceMatrixTransformer, AnimationAudienceMatrixTransformer>();
}

} // namespace tarnwick
