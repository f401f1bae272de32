#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Makes members of the audience stand up and cheer on behalf of viewers.
class AudienceRoot : public Singleton<AudienceRoot>
{
public:
    /// The first needs an AudienceSectionAnimated, the second an AudienceCheerAnimator.
    PooledTemplate AudienceAnimatedSectionPool, AudienceCheerAnimatorPool;
    /// Seconds.
    float CheerDuration = 6;
    int MostCheersAtOnce = 6;

    static void Describe(TypeOf<AudienceRoot>& type);

    /// Prefers seats that the player can see. `emoteID` is empty if there is no emote.
    void LetSomebodyCheer(int numBits, const std::string& username, const std::string& emoteID);
    /// Called before the audience gets new seats.
    void StopCheering();
};

} // namespace tarnwick
