#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Leads out of any game to the main menu: the session is shut down behind a cover, then the whole gameplay scene is
/// loaded anew, and with it every manager.
class SceneTransitionManager : public Singleton<SceneTransitionManager>
{
public:
    /// What is known of the last exit, however many scenes ago.
    struct LastDisconnect
    {
        /// Real time; -1 for never.
        float Time = -1;
        /// A session was running.
        bool HadTavrinRunning = false;
    };
    static LastDisconnect& LastExit() { return App::Current().Kept<LastDisconnect>(); }

    /// Covers the screen while the session shuts down.
    Ref<Object> SceneTransitionCoverScreen;

    static void Describe(TypeOf<SceneTransitionManager>& type);

    /// True from the request on until the new scene is there. What works each frame or tick rests meanwhile.
    bool IsDisconnecting() const { return _isDisconnecting || _isTavrinDisconnectInProgress || _isExitingToMainMenu; }
    /// A second request during an exit does nothing.
    void DisconnectAndExitToMainMenu();
    /// The cover, on top of the whole interface.
    Object* InstantiateSceneTransitionOverlay();

private:
    bool _isDisconnecting = false;
    bool _isTavrinDisconnectInProgress = false;
    bool _isExitingToMainMenu = false;
};

} // namespace tarnwick
