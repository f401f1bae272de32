#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Lets somebody in the stands rise and cheer in a viewer's name.
class AudienceRoot : public Singleton<AudienceRoot>
{
public:
    /// Of AudienceSectionAnimated, and of AudienceCheerAnimator.
    PooledTemplate AudienceAnimatedSectionPool, AudienceCheerAnimatorPool;
    /// Seconds.
    float CheerDuration = 6;
    int MostCheersAtOnce = 6;

    static void Describe(TypeOf<AudienceRoot>& type);

    /// Where the player looks, if there is anybody. Without an emote its id is empty.
    void LetSomebodyCheer(int numBits, const std::string& username, const std::string& emoteID);
    /// The crowd takes new seats.
    void StopCheering();
};

} // namespace tarnwick
