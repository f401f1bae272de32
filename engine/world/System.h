#pragma once

namespace tarnwick
{

class App;

/// A part of the engine that has its moments in the frame: physics, session, drawing. Systems are called in the order
/// in which they were added to their App; each overrides what it needs.
class System
{
public:
    virtual ~System() = default;

    // Every frame, in this order; ticks come after OnPointer, none to three of them.
    virtual void OnInput() {}    ///< devices are read
    virtual void OnPointer() {}  ///< pointer and touch events reach controls and colliders
    virtual void OnAnswers() {}  ///< late answers and notices of sessions, also in pause
    virtual void OnAnimate() {}  ///< tweens and frame animators, after OnFrame and routines
    virtual void OnDraw() {}     ///< after OnLateFrame
    virtual void OnFrameEnd() {} ///< everything doomed is gone

    // Every tick, in this order; components' OnPhysicsStep comes between OnReceive and OnSimulate.
    virtual void OnReceive() {}       ///< session: messages, states, change callbacks, events
    virtual void OnSimulate() {}      ///< session: owners and controllers simulate, commands execute
    virtual void OnTickAnimators() {} ///< clip events, then poses
    virtual void OnSolve() {}         ///< physics moves bodies and looks who meets whom
    virtual void OnReport() {}        ///< physics calls exits, enters, stays, contacts
    virtual void OnTickEnd() {}       ///< session: what changed goes out

    /// The old scene has ended, and nothing of the new one is there yet.
    virtual void OnSceneGone() {}
};

} // namespace tarnwick
