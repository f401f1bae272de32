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
    /// Version, level, lift and mode, as far as they are known.
    Ref<Label> ContextInfoLabel;
    /// Holds the stack trace; hidden on consoles.
    Ref<Object> StackTraceWindow;

    static void Describe(TypeOf<ErrorWindow>& type);

    void Show(const std::string& errorMessage);
    void OnExitClicked();
    /// Stays open if an error during loading has already stopped the game: then this window is the only way out.
    void InitializeUI() override;
    bool StepBack(const BackPress&) override { return true; }

private:
    Routine offerExit();
};

} // namespace tarnwick
