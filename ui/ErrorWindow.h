#pragma once
#include "engine/ui/Label.h"

namespace tarnwick
{

/// Shows the error that has stopped the game, and leads back to the main menu.
class ErrorWindow : public Component
{
public:
    Ref<Label> StackTraceLabel;
    /// Version, level, lift and mode, as far as there are any.
    Ref<Label> ContextInfoLabel;
    /// Holds the stack trace; hidden on consoles.
    Ref<Object> StackTraceWindow;

    static void Describe(TypeOf<ErrorWindow>& type);

    void Show(const std::string& errorMessage);
    void Hide();
    void OnExitClicked();
};

} // namespace tarnwick
