#pragma once

#include "engine/input/ControlMapper.h"
#include "engine/input/Controller.h"
#include "engine/ui/PointerReceiver.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class ScrollView;

/// The screen on which the player maps his controls: the looks of the ControlMapper on its object. Changes work at
/// once, and are saved when it closes.
class ControlMapperUI : public GamePanel, public PointerReceiver
{
public:
    /// Has a label "Name", and the buttons "Keyboard", "Mouse" and "Joystick".
    Ref<Object> RowTemplate;
    Ref<ScrollView> List;
    /// Covers the table while an answer is awaited.
    Ref<Object> ListeningPanel;
    Ref<Label> ListeningTitle, ListeningText;
    /// Tells which actions have just lost their key.
    Ref<Label> Notice;
    /// The headings of the columns that consoles do not have.
    std::vector<Ref<Object>> HiddenOnConsoles;

    static void Describe(TypeOf<ControlMapperUI>& type);

    void Open();
    /// While it waits for a key it only stops waiting, unless it is forced. Answers whether it is closed.
    bool Close(bool force);
    void Hide() override { Close(true); }
    bool StepBack(const BackPress& press) override { return Close(press.Force), true; }
    /// Asks first.
    void OnResetClicked();

    void OnCreated() override;
    void OnLateFrame() override;
    /// A finger, or the mouse when it was not asked, ends the waiting.
    void OnPointerDown(const PointerEvent& event) override;

private:
    ControlMapper& mapper() const { return *Find<ControlMapper>(); }
    void tellRefused(const std::string& element);
    void refresh();
    void listen(size_t row, ControllerKind kind);
    void stopListening();

    ControllerKind _listensTo = ControllerKind::Keyboard;
};

} // namespace tarnwick
