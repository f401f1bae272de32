#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class DashUpgrade;
class JetpackUpgrade;
class LavaFloor;

/// Jetpack and dash. Both depend only on the frames of commands, so that controller and server agree.
class Flight : public Faculty
{
public:
    using Faculty::Faculty;

    // Called in each command.
    void TryEngageOrDash(const CommandStep& step);
    void TryDash(const CommandStep& step, const DashUpgrade& dashUpgrade);
    /// Returns how far it carries the robot in this command.
    Vector3 Travel(const CommandStep& step, bool slidesDownWall);

    bool IsEngaged() const { return _now.IsEngaged; }
    /// For reasons other than its keys. The upgrade defines how much energy it uses at least; null for none.
    void SetEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade);
    void Disengage() { SetEngaged(false, nullptr); }

    /// Called when another peer's robot has dashed.
    void OnDashEvent(bool isShieldBash);
    void OnProbeTouchedLavaFloor(LavaFloor& lavaFloor);

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override { onEngagedChanged(); }
    void Save(int serverFrame, FPMoveCommandResult& result) override;
    void Restore(int serverFrame, const FPMoveCommandResult& result) override;

private:
    struct Predicted
    {
        bool IsEngaged = false;
        bool HasDashedForThisKeyHeld = false;
        /// Energy that this flight still uses, even without the key.
        float MinEnergyLeftToDrain = 0;
        int LastServerFrameDashed = -100000;
    };

    void tryEngage(const CommandStep& step, const JetpackUpgrade& jetpack);
    void engage(const JetpackUpgrade* jetpack);
    bool canPay(float cost, const CommandStep& step) const;
    bool isDashOnCooldown(const CommandStep& step, const DashUpgrade* dashUpgrade) const;
    /// Updates all effects and sounds of the jetpack.
    void show();
    void playDashAnimation(bool isShieldBash);
    void onEngagedChanged();

    Predicted _now;
    CommandHistory<Predicted> _history;
    /// True for each command in which the jetpack was blocked by a swing that had been stopped. Replays do not execute
    /// swings again.
    CommandHistory<bool> _wasBarred;
    /// The frame of the newest command, and of the last command before something other than a command ended a flight.
    int _newestFrame = 0, _stoppedAfterFrame = -1;
    bool _isShownEngaged = false;
};

} // namespace tarnwick
