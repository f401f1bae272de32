#include "robot/character/humanoid/Faculty.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

Faculty::Faculty(Faculties& its) : _robot(its.Robot), _its(its) { its.All.push_back(this); }

FirstPersonMoverState* Faculty::state() const { return _robot.IsDetached() ? nullptr : _robot._state; }
FirstPersonMoverState* Faculty::ownState() const { return _robot.IsOwner() ? state() : nullptr; }
const FirstPersonMoverState* Faculty::uncontrolledState() const { return _robot.HasLocalControl() ? nullptr : state(); }
const FirstPersonMoverState* Faculty::observedState() const { return _robot.IsOwner() ? nullptr : uncontrolledState(); }

void Faculty::addCallback(std::string_view property, std::function<void()> changed)
{
    _robot._state->AddCallback(property, Callback<>(_robot, std::move(changed)));
}

CharacterModel* Faculty::model() const { return _robot._characterModel; }
Object* Faculty::cameraHolder() const { return _robot._cameraHolderTransform; }
EnergySource* Faculty::energy() const { return _robot._energySource; }
UpgradeCollection* Faculty::upgrades() const { return _robot._upgradeCollection; }

} // namespace tarnwick
