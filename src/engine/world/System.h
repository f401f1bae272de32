#pragma once

namespace tarnwick
{

class App;

/// A part of the engine that is called at fixed points of the frame: physics, session, drawing. Systems are called in
/// the order in which they were added to their App. Override only what you need.
class System
{
public:
    virtual ~System() = default;

    // Called every frame, in this order. After OnPointer, the frame's ticks run; see FramePace.
    virtual void OnInput() {}    ///< devices are read
    virtual void OnPointer() {}  ///< pointer and touch events reach controls and colliders
    virtual void OnAnswers() {}  ///< late responses and notifications of sessions, even in pause
    virtual void OnAnimate() {}  ///< tweens and frame animators, after OnFrame and routines
    virtual void OnDraw() {}     ///< after OnLateFrame
    virtual void OnFrameEnd() {} ///< all doomed objects are gone

    // Called every tick, in this order. The components' OnPhysicsStep runs between OnReceive and OnSimulate.
    virtual void OnReceive() {}       ///< session: messages, states, change callbacks, events
    virtual void OnSimulate() {}      ///< session: owners and controllers simulate, commands execute
    virtual void OnTickAnimators() {} ///< clip events, then poses
    virtual void OnSolve() {}         ///< physics moves bodies and finds out which ones touch
    virtual void OnReport() {}        ///< physics calls the callbacks for exits, enters, stays and contacts
    virtual void OnTickEnd() {}       ///< session: sends what has changed

    /// The old scene is gone, and nothing of the new one exists yet.
    virtual void OnSceneGone() {}
};

} // namespace tarnwick
