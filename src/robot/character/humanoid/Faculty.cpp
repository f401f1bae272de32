#include "robot/character/humanoid/Faculty.h"
#include "core/foundation/GlobalEventManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

Push::Push(const FPMoveCommandInput& input)
{
    constexpr float threshold = 0.5f;
    Forward = input.VerticalMovement > threshold, Back = input.VerticalMovement < -threshold;
    Right = input.HorizontalMovement > threshold, Left = input.HorizontalMovement < -threshold;
}

Faculty::Faculty(Faculties& its) : _robot(its.Robot), _its(its) { its.All.push_back(this); }

FirstPersonMoverState* Faculty::state() const { return _robot.IsDetached() ? nullptr : _robot._state; }
FirstPersonMoverState* Faculty::ownState() const { return _robot.IsOwner() ? state() : nullptr; }
const FirstPersonMoverState* Faculty::uncontrolledState() const { return _robot.HasLocalControl() ? nullptr : state(); }
const FirstPersonMoverState* Faculty::observedState() const { return _robot.IsOwner() ? nullptr : uncontrolledState(); }

void Faculty::addCallback(Property& property, std::function<void()> changed)
{
    property.AddCallback(Callback<>(_robot, std::move(changed)));
}

CharacterModel* Faculty::model() const { return _robot._characterModel; }
Object* Faculty::cameraHolder() const { return _robot._cameraHolderTransform; }
Animator* Faculty::cameraAnimator() const { return _robot._cameraHolderAnimator; }
EnergySource* Faculty::energy() const { return _robot._energySource; }
UpgradeCollection* Faculty::upgrades() const { return _robot._upgradeCollection; }

std::set<MechBodyPartType>& Faculty::damagedBodyParts() const { return _robot._damagedBodyParts; }
void Faculty::rememberKicker(Character* kicker) const { _robot._characterWhoKickedUsServer = kicker; }
bool Faculty::hasEverHadLocalControl() const { return _robot._hasEverHadLocalControl; }
bool Faculty::hasCameraLookAtTarget() const { return _robot._cameraLookAtTarget; }
const Vector3& Faculty::cameraHolderPlace() const { return _robot._cameraHolderDefaultPosition; }
void Faculty::forwardKeysTo(Character* mount) const { _robot._forwardKeysToCharacter = mount; }
Faculties& Faculty::facultiesOf(FirstPersonMover& other) { return *other._its; }

void Faculty::playBoth(std::string_view animationName) const
{
    if (!model())
        return;
    model()->PlayUpper(animationName);
    model()->PlayLegs(animationName);
}

void Faculty::setBothBools(std::string_view property, bool value) const
{
    if (!model())
        return;
    model()->SetUpperBool(property, value);
    model()->SetLegsBool(property, value);
}

void Faculty::tellPlayer(Event<> event) const
{
    if (_robot.IsMainPlayer())
        DispatchEvent(event);
}

} // namespace tarnwick
