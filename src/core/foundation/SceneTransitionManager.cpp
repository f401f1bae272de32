/*
 * Runs the exit to the main menu as a chain: announce it, record it in SessionHistory, then either
 * load the scene at once or cover the screen, leave the session and load when the shutdown reports
 * back. Three flags carry the state between these steps. OnShutdownBegins also handles shutdowns
 * that the player did not ask for.
 */
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/Overlays.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void SceneTransitionManager::Describe(TypeOf<SceneTransitionManager>& type)
{
    type.Field("SceneTransitionCoverScreen", &SceneTransitionManager::SceneTransitionCoverScreen);
}

void SceneTransitionManager::loadGameplay()
{
    _isDisconnecting = false;
    App::Current().World.LoadScene("Gameplay");
}

void SceneTransitionManager::DisconnectAndExitToMainMenu()
{
    if (_isDisconnecting)
        return;
    // Set before the event goes out, so that listeners already see IsDisconnecting as true.
    // loadGameplay does not clear it, which keeps that answer until the scene is replaced.
    _isExitingToMainMenu = true;
    // The player must be able to leave the game in any state.
    App::Current().World.Guard(*this, "ExitingToMainMenu", [] { DispatchEvent(GlobalEvents::ExitingToMainMenu); });
    _isDisconnecting = true;
    Session& session = TheSession();
    SessionHistory& history = History();
    history.LastDisconnectTime = static_cast<float>(Time().RealNow());
    history.LastDisconnectHadTavrinRunning = session.IsConnected() || session.IsRunning();
    if (!history.LastDisconnectHadTavrinRunning)
    {
        TheLog().Message("[SceneTransitionManager] False");
        loadGameplay();
        return;
    }
    InstantiateSceneTransitionOverlay();
    TheLog().Message("SceneTransitionManager Shutting down!!");
    // Already true if the session began to shut down for another reason. Leave is then skipped,
    // and since _isDisconnecting is now set, onShutDownComplete loads the scene.
    if (std::exchange(_isTavrinDisconnectInProgress, true))
        return; // the shutdown in progress also ends in the main menu
    try
    {
        session.Leave();
    }
    catch (const std::exception& error)
    {
        loadGameplay();
        TheLog().Error(error.what());
    }
}

Object* SceneTransitionManager::InstantiateSceneTransitionOverlay()
{
    Overlays* overlays = Above<Overlays>();
    if (!overlays || !SceneTransitionCoverScreen)
        return nullptr;
    Object& cover = App::Current().World.Instantiate(*SceneTransitionCoverScreen, Placement(overlays->RootObject()));
    cover.MakeLast();
    return &cover;
}

void SceneTransitionManager::OnShutdownBegins(Shutdown& shutdown)
{
    _isTavrinDisconnectInProgress = true;
    // The Ref reads as null if the manager is destroyed before the shutdown ends.
    shutdown.WhenDone(
        [self = Ref<SceneTransitionManager>(this)]
        {
            if (self)
                self->onShutDownComplete();
        });
}

void SceneTransitionManager::onShutDownComplete()
{
    _isTavrinDisconnectInProgress = false;
    // Without a request to leave, the end of a shutdown only clears the flag.
    if (!_isDisconnecting)
        return;
    TheLog().Message("[SceneTransitionManager] The session has shut down");
    loadGameplay();
}

} // namespace tarnwick
