#pragma once
#include "core/foundation/Singleton.h"
#include "engine/session/GlobalListener.h"

namespace tarnwick
{

/// What has happened to sessions since the program began, for reports of errors.
struct SessionHistory
{
    /// Real time of the last exit to the main menu; -1 for none.
    float LastDisconnectTime = -1;
    bool LastDisconnectHadTavrinRunning = false;
    bool HasLoadedSceneWithTavrin = false;
    /// An error in something that was being destroyed was recorded and passed over.
    bool HasSuppressedDestroyForceCrash = false;
};

/// Leads out of any game to the main menu: the session is shut down behind a cover, then the whole gameplay scene is
/// loaded anew, and with it every manager.
class SceneTransitionManager : public Singleton<SceneTransitionManager, GlobalListener>
{
public:
    static SessionHistory& History() { return App::Current().Kept<SessionHistory>(); }

    /// Covers the screen while the session shuts down.
    Ref<Object> SceneTransitionCoverScreen;

    static void Describe(TypeOf<SceneTransitionManager>& type);

    /// From the request on until the new scene is there, and while a session shuts down for any other reason. What
    /// works each frame or tick rests meanwhile.
    bool IsDisconnecting() const { return _isDisconnecting || _isTavrinDisconnectInProgress || _isExitingToMainMenu; }
    /// A second request during an exit does nothing.
    void DisconnectAndExitToMainMenu();
    /// The cover, on top of the whole interface; null where there is none.
    Object* InstantiateSceneTransitionOverlay();

    void OnShutdownBegins(Shutdown& shutdown) override;

private:
    void loadGameplay();
    void onShutDownComplete();

    bool _isDisconnecting = false;
    bool _isTavrinDisconnectInProgress = false;
    bool _isExitingToMainMenu = false;
};

} // namespace tarnwick
