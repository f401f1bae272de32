#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class DashUpgrade;
class JetpackUpgrade;
class LavaFloor;

/// Jetpack and dash. Both go by the frames of commands alone, so that controller and server agree.
class Flight : public Faculty
{
public:
    using Faculty::Faculty;

    // In each command.
    void TryEngageOrDash(const CommandStep& step);
    void TryDash(const CommandStep& step, const DashUpgrade& dashUpgrade);
    /// How far it carries the robot in this command.
    Vector3 Travel(const CommandStep& step, bool slidesDownWall);

    bool IsEngaged() const { return _now.IsEngaged; }
    /// For reasons that lie outside its keys. The upgrade says how much it burns at least; none for nothing.
    void SetEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade);
    void Disengage() { SetEngaged(false, nullptr); }

    /// Another peer's robot has dashed.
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
        /// What this flight still burns, even without the key.
        float MinEnergyLeftToDrain = 0;
        int LastServerFrameDashed = -100000;
    };

    void tryEngage(const CommandStep& step, const JetpackUpgrade& jetpack);
    void engage(const JetpackUpgrade* jetpack);
    bool canPay(float cost, const CommandStep& step) const;
    bool isDashOnCooldown(const CommandStep& step, const DashUpgrade* dashUpgrade) const;
    /// Lets all that is seen and heard of the jetpack catch up.
    void show();
    void playDashAnimation(bool isShieldBash);
    void onEngagedChanged();

    Predicted _now;
    CommandHistory<Predicted> _history;
    /// Whether a swing that was stopped barred the jetpack in each command. Swings are not executed again.
    CommandHistory<bool> _wasBarred;
    /// Of the newest command, and of the one after which something else than a command has ended a flight.
    int _newestFrame = 0, _stoppedAfterFrame = -1;
    bool _isShownEngaged = false;
};

} // namespace tarnwick
