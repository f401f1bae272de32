#pragma once

#include "engine/input/ControlMapper.h"
#include "engine/input/Controller.h"
#include "engine/ui/PointerReceiver.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class ScrollView;

/// The screen for changing the controls. It displays the ControlMapper on its object. Changes take effect at once, and
/// are saved when the screen closes.
class ControlMapperUI : public GamePanel, public PointerReceiver
{
public:
    /// Has a label "Name", and the buttons "Keyboard", "Mouse" and "Joystick".
    Ref<Object> RowTemplate;
    Ref<ScrollView> List;
    /// Covers the table while the screen waits for a key.
    Ref<Object> ListeningPanel;
    Ref<Label> ListeningTitle, ListeningText;
    /// Names the actions that have just lost their key.
    Ref<Label> Notice;
    /// Headings of the columns that do not exist on consoles.
    std::vector<Ref<Object>> HiddenOnConsoles;

    static void Describe(TypeOf<ControlMapperUI>& type);

    void Open();
    /// Returns true if the screen is closed afterwards. If it is waiting for a key, it only stops waiting, unless
    /// `force` is set.
    bool Close(bool force);
    void Hide() override { Close(true); }
    bool StepBack(const BackPress& press) override { return Close(press.Force), true; }
    /// Asks for confirmation.
    void OnResetClicked();

    void OnCreated() override;
    void OnLateFrame() override;
    /// Stops waiting for a key if a finger touches the screen, or if the mouse is clicked while another device was
    /// asked for. The second press of a double click does nothing.
    void OnPointerDown(const PointerEvent& event) override;

private:
    ControlMapper& mapper() const { return *Find<ControlMapper>(); }
    void tellRefused(const std::string& element);
    void refresh();
    void listen(size_t row, ControllerKind kind);
    void stopListening();

    size_t _row = 0; // that gets the next control
    ControllerKind _listensTo = ControllerKind::Keyboard;
};

} // namespace tarnwick
