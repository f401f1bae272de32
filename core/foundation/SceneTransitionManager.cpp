/*
 * Marks the exit as under way, tells listeners, notes the time and only then asks for the gameplay
 * scene; the cover is built separately, for whoever asks.
 */
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "ui/InterfaceRoot.h"

namespace tarnwick
{

void SceneTransitionManager::Describe(TypeOf<SceneTransitionManager>& type)
{
    type.Field("SceneTransitionCoverScreen", &SceneTransitionManager::SceneTransitionCoverScreen);
}

void SceneTransitionManager::DisconnectAndExitToMainMenu()
{
    if (_isDisconnecting)
        return;
    _isExitingToMainMenu = true;
    // Listeners that ask IsDisconnecting() already get true, since the flag is set first.
    DispatchEvent(GlobalEvents::ExitingToMainMenu);
    LastExit() = {static_cast<float>(Time().RealNow()), false};
    App::Current().World.LoadScene("Gameplay");
}

Object* SceneTransitionManager::InstantiateSceneTransitionOverlay()
{
    Object* root = Neighbour<InterfaceRoot>().RootObject();
    // A missing interface root or an unset cover template gives null, so callers must test the
    // result.
    if (!root || !SceneTransitionCoverScreen)
        return nullptr;
    Object& cover = App::Current().World.Instantiate(*SceneTransitionCoverScreen, Placement(*root));
    cover.MakeLast();
    return &cover;
}

} // namespace tarnwick
