#include "robot/model/ShowIfBodyPartDamaged.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void ShowIfBodyPartDamaged::Describe(TypeOf<ShowIfBodyPartDamaged>& type)
{
    type.Field("TargetBodyPart", &ShowIfBodyPartDamaged::TargetBodyPart);
    type.Field("ShowIfMinVoxelYAbove", &ShowIfBodyPartDamaged::ShowIfMinVoxelYAbove);
}

void ShowIfBodyPartDamaged::OnStarted()
{
    _owner = FindAbove<FirstPersonMover>();
    if (_owner)
    {
        _owner->AddDeathListener({this, &ShowIfBodyPartDamaged::refresh});
        // Listeners are called before the robot has counted what it lost.
        _owner->AddDamagedListener({*this, [this](std::span<const Ref<BaseBodyPart>>)
                                    {
                                        _owner->After(0,
                                                      [self = Ref<ShowIfBodyPartDamaged>(this)]
                                                      {
                                                          if (self)
                                                              self->refresh();
                                                      });
                                    }});
    }
    Self().SetActive(false);
}

void ShowIfBodyPartDamaged::refresh()
{
    const int lowest = TargetBodyPart ? TargetBodyPart->GetMinVoxelY() : -1;
    Self().SetActive(_owner && _owner->IsAttachedAndAlive() && _owner->IsDamaged(MechBodyPartType::LeftArm) &&
                     _owner->IsDamaged(MechBodyPartType::RightArm) && lowest >= 0 && lowest > ShowIfMinVoxelYAbove);
}

} // namespace tarnwick
