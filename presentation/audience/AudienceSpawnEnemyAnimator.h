#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/App.h"

namespace tarnwick
{

class AudienceBotMatrixList;
struct TwitchSpawnRequestData;

/// Carries one of the audience from his seat to where a viewer's enemy is to appear.
class AudienceSpawnEnemyAnimator : public Component
{
public:
    void StartFlyingToEnemySpawnPoint(AudienceBotMatrixList&, int, const Vector3&, const TwitchSpawnRequestData&)
    {
        NotYet();
    }
};

} // namespace tarnwick
