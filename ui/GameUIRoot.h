#pragma once
#include "core/foundation/ErrorWindow.h"
#include "core/foundation/Singleton.h"
#include "ui/InterfaceRoot.h"

namespace tarnwick
{

/// Owns the panels of the gameplay scene.
class GameUIRoot : public Singleton<GameUIRoot, InterfaceRoot>
{
public:
    Ref<tarnwick::ErrorWindow> ErrorWindow;

    static void Describe(TypeOf<GameUIRoot>& type);

    Object* RootObject() override { return &Self(); }
    tarnwick::ErrorWindow* GetErrorWindow() override { return ErrorWindow; }
    void RefreshCursorEnabled() override;
};

} // namespace tarnwick
