#pragma once
#include "core/foundation/Singleton.h"
#include "engine/session/GlobalListener.h"

namespace tarnwick
{

/// What has happened to network sessions since the program started, for error reports.
struct SessionHistory
{
    /// Real time of the last exit to the main menu; -1 if there was none.
    float LastDisconnectTime = -1;
    bool LastDisconnectHadTavrinRunning = false;
    bool HasLoadedSceneWithTavrin = false;
    /// True if an error in an object that was being destroyed has been recorded and ignored.
    bool HasSuppressedDestroyForceCrash = false;
};

/// Takes the player from any game back to the main menu. It covers the screen, shuts the session down, and then reloads
/// the whole gameplay scene with all its managers.
class SceneTransitionManager : public Singleton<SceneTransitionManager, GlobalListener>
{
public:
    static SessionHistory& History() { return App::Current().Kept<SessionHistory>(); }

    /// Covers the screen while the session shuts down.
    Ref<Object> SceneTransitionCoverScreen;

    static void Describe(TypeOf<SceneTransitionManager>& type);

    /// True from the request to leave until the new scene has loaded, and while a session shuts down for any other
    /// reason. Code that runs every frame or tick should do nothing meanwhile.
    bool IsDisconnecting() const { return _isDisconnecting || _isTavrinDisconnectInProgress || _isExitingToMainMenu; }
    /// Does nothing if an exit is already in progress.
    void DisconnectAndExitToMainMenu();
    /// Returns the cover, which is on top of the whole interface; null if the scene has none.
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
