#pragma once
#include "engine/ui/Label.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shows the error that has stopped the game, and leads back to the main menu.
class ErrorWindow : public GamePanel
{
public:
    Ref<Label> StackTraceLabel;
    /// Version, level, lift and mode, as far as there are any.
    Ref<Label> ContextInfoLabel;
    /// Holds the stack trace; hidden on consoles.
    Ref<Object> StackTraceWindow;

    static void Describe(TypeOf<ErrorWindow>& type);

    void Show(const std::string& errorMessage);
    void OnExitClicked();
    /// An error during loading has stopped the game already, and then this window is the only way on.
    void InitializeUI() override;
    bool StepBack(const BackPress&) override { return true; }
};

} // namespace tarnwick
