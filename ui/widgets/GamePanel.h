#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Asks for one step back. With neither key it comes from the pause button on the screen.
struct BackPress
{
    bool Cancel = false, Pause = false;
    /// Even if a panel waits for an answer.
    bool Force = false;
};

/// Base of all panels. A panel is open while its object is active, and GameUIRoot knows which ones are: it shows the
/// pointer while one of them needs it, and hands a press of "cancel" or "pause" to the topmost.
///
/// A modal panel, one with a Cover on its object, needs the pointer and closes when the player goes back, so most
/// panels have nothing to add.
class GamePanel : public Component
{
public:
    static void Describe(TypeOf<GamePanel>& type) { type.Method("Hide", &GamePanel::Hide); }

    bool IsOpen() const { return Self().IsActiveSelf(); }
    virtual void Hide() { Self().SetActive(false); }
    /// Called once for each of the root's panels when the scene begins, before anything is shown.
    virtual void InitializeUI() { Hide(); }

    /// Asked while the panel is open. If the answer changes in that time, call GameUIRoot::RefreshCursorEnabled.
    virtual bool NeedsPointer() const { return isModal(); }
    /// Takes one step back. False leaves the press to the panels behind; if none of them takes it, the pause menu
    /// opens. Not called while another panel covers this one.
    virtual bool StepBack(const BackPress& press);

    /// These take the place of OnEnabled and OnDisabled, which belong to this class.
    virtual void OnOpened() {}
    virtual void OnClosed() {}
    void OnEnabled() final;
    void OnDisabled() final;

protected:
    /// For a panel that counts as open before it is seen.
    void countAsOpen(bool isOpen);

private:
    bool isModal() const;
};

} // namespace tarnwick
