#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class FirstPersonMover;
class MechBodyPart;

/// Shows its object only while its robot lives on without both arms, and with the lower end of a part cut away.
class ShowIfBodyPartDamaged : public Component
{
public:
    Ref<MechBodyPart> TargetBodyPart;
    /// A row of its voxels: nothing may be left there or below.
    int ShowIfMinVoxelYAbove = 0;

    static void Describe(TypeOf<ShowIfBodyPartDamaged>& type);

    void OnStarted() override;

private:
    void refresh();

    Ref<FirstPersonMover> _owner;
};

} // namespace tarnwick
