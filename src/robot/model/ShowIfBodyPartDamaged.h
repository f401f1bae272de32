#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class FirstPersonMover;
class MechBodyPart;

/// Shows its object only while its robot is alive, both its arms are damaged, and the lower end of a part has been cut
/// away.
class ShowIfBodyPartDamaged : public Component
{
public:
    Ref<MechBodyPart> TargetBodyPart;
    /// A row of voxels in that part. This row and all rows below it must be empty.
    int ShowIfMinVoxelYAbove = 0;

    static void Describe(TypeOf<ShowIfBodyPartDamaged>& type);

    void OnStarted() override;

private:
    void refresh();

    Ref<FirstPersonMover> _owner;
};

} // namespace tarnwick
