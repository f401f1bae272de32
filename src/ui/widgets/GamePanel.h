#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// A request to take one step back. If neither flag is set, it comes from the pause button on the screen.
struct BackPress
{
    bool Cancel = false, Pause = false;
    /// Closes the panel even if it is waiting for an answer.
    bool Force = false;
};

/// Base of all panels. A panel is open while its object is active. GameUIRoot tracks the open panels: it shows the
/// pointer while one of them needs it, and passes a press of "cancel" or "pause" to the topmost one.
///
/// A panel with a Cover on its object is modal: it needs the pointer, and closes when the player goes back. Most panels
/// need nothing beyond that.
class GamePanel : public Component
{
public:
    /// If the panel interrupts a fight, controllers and Space press nothing for this many real seconds, because they
    /// also jump.
    float ControllerSelectDelayTime = 3;

    static void Describe(TypeOf<GamePanel>& type)
    {
        type.Field("ControllerSelectDelayTime", &GamePanel::ControllerSelectDelayTime).AtLeast(0);
        type.Method("Hide", &GamePanel::Hide);
    }

    bool IsOpen() const { return Self().IsActiveSelf(); }
    virtual void Hide() { Self().SetActive(false); }
    /// Called once for each of the root's panels when the scene begins, before anything is shown.
    virtual void InitializeUI() { Hide(); }

    /// Called while the panel is open. If the result changes while it is open, call GameUIRoot::RefreshCursorEnabled.
    virtual bool NeedsPointer() const { return isModal(); }
    /// Handles one step back. If it returns false, the press goes to the panels behind; if none of them handles it, the
    /// pause menu opens. Not called while another panel covers this one.
    virtual bool StepBack(const BackPress& press);
    /// True if the player has pressed this button, it has switched itself off, and the panel waits for the other
    /// players. It keeps the focus, because one press too many would otherwise hit the next button and leave the match.
    virtual bool IsWaitingOn(const Object&) const { return false; }

    /// Override these instead of OnEnabled and OnDisabled, which this class uses itself.
    virtual void OnOpened() {}
    virtual void OnClosed() {}
    void OnEnabled() final;
    void OnDisabled() final;

protected:
    /// For panels that count as open before they are visible.
    void countAsOpen(bool isOpen);

private:
    bool isModal() const;
};

} // namespace tarnwick
