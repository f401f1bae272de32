#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

/// A part of a robot of the mind space: one solid shape, which comes off whole.
class MindSpaceBodyPart : public BaseBodyPart
{
public:
    /// What comes off is added to the list, if there is one.
    void DetachSelfAndChildrenFromParent(const Vector3& /*impactDirection*/,
                                         std::vector<Ref<BaseBodyPart>>* /*disconnectedBodyParts*/)
    {
        NotYet();
    }
};

} // namespace tarnwick
