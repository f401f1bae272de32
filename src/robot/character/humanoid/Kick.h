#pragma once
#include "engine/base/Vector.h"
#include "robot/character/FacingDirection.h"
#include "robot/character/humanoid/Faculty.h"
#include "robot/character/humanoid/RecentAttacks.h"

namespace tarnwick
{

class Collider;

/// Kicks, and blows with the shield. Clips turn the probes on its feet on and off. The server decides what happens to
/// the things they touch.
class Kick : public Faculty
{
public:
    using Faculty::Faculty;

    // Called in each command.
    void EndWhenOver(int serverFrame);
    void Execute(const CommandStep& step);
    /// Call this in each frame. It ends kicks of other peers' robots, and makes sure that no probe stays on.
    void Watch();

    /// It counts as kicking from this command on.
    void Begin(int serverFrame, FacingDirection direction);
    bool IsKicking() const { return _now.IsKicking; }
    FacingDirection GetDirection() const { return _now.Direction; }

    void OnProbeCollidedWith(Collider& collider, bool sendFlyingRelativeProbePos, bool disableKickingGarbage);
    /// Called on every peer when a kick has hit.
    void ShowHit(const Vector3& position);

    void Listen(FirstPersonMoverState& state) override;
    void Save(int serverFrame, FPMoveCommandResult&) override { _history.Save(serverFrame, _now); }
    void Restore(int serverFrame, const FPMoveCommandResult&) override { _history.Restore(serverFrame, _now); }

private:
    struct Predicted
    {
        bool IsKicking = false;
        FacingDirection Direction = FacingDirection::Forward;
        int LastServerFrame = 0;
    };
    /// What the kick key does.
    enum class Answer : uint8_t
    {
        Nothing,
        Kick,
        ShieldBash
    };

    Answer decide(const CommandStep& step) const;
    FacingDirection chooseDirection(const Push& push) const;
    void lunge();
    void tryRenderKick(int kickServerFrame, FacingDirection kickDirection);
    Vector3 getKickVector() const;
    void kickGarbage(Collider& collider);
    bool mayKick(Character& target, const Collider& collider) const;
    void knockDown(Character& target, bool sendFlyingRelativeProbePos);
    void onLatestKickServerFrameChanged();
    void onAttackDirectionChanged();

    Predicted _now;
    CommandHistory<Predicted> _history;
    /// Saved because it depends on swings, which replays do not execute again.
    CommandHistory<Answer> _answers;
    /// The robots that it has just hit, by their serial numbers.
    RecentAttacks _justKicked;
    int _latestKickServerFrameRendered = 0;
    int _latestServerFrameWithKickGarbageSoundPlayed = -1;
};

} // namespace tarnwick
