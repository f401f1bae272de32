#pragma once

namespace tarnwick
{

class ErrorWindow;
class Object;

/// What lower folders ask of the root of the interface. Ask through Neighbour<InterfaceRoot>(); the answers here hold
/// while there is none.
class InterfaceRoot
{
public:
    virtual ~InterfaceRoot() = default;
    /// What is to be drawn over everything is parented to it; null while there is no interface.
    virtual Object* RootObject() { return nullptr; }
    virtual ErrorWindow* GetErrorWindow() { return nullptr; }
    /// Shows the pointer exactly while something open needs it.
    virtual void RefreshCursorEnabled() {}
    virtual void TryToShowEscapeMenu() {}
    virtual void ShowSaveIndicator(float /*seconds*/) {}
    virtual void HideSaveIndicator(float /*seconds*/) {}
};

} // namespace tarnwick
