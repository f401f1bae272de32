#pragma once
#include "engine/input/InputPlayer.h"
#include "engine/world/Component.h"
#include <map>

namespace tarnwick
{

/// The logic of the remapping screen, without its appearance: a table with a row for each action and a column for each
/// kind of controller. Changes take effect at once. Closing the screen saves or reverts them.
class ControlMapper : public Component
{
public:
    struct Row
    {
        int Action;
        /// True for the lower end of an axis.
        bool IsNegative;
        std::string Name;
    };
    /// One row for each end of each axis that can be mapped, and one for each button.
    std::vector<Row> Rows() const;
    /// The controls that are mapped to a row: "W", "W, Up" or one end of an axis, "Left Y -". Empty if there are none.
    std::string Elements(const Row& row, ControllerKind kind) const;

    /// True if mouse movement can be mapped to the row, as for looking around. All other rows accept only a button or
    /// the wheel.
    bool TakesMovement(const Row& row) const;

    void Open();
    bool IsOpen() const { return _open; }
    void Close(bool save);
    /// Restores the default mappings of the game.
    void Reset();

    /// Maps the next key, button or stick of this kind to the row, replacing the previous one. If another row uses it
    /// and both can be needed at the same time, that row loses it. If it belongs to an action that the player cannot
    /// remap, such as pausing the game, Refused is raised. Escape cancels, and so do five seconds without input.
    void Listen(const Row& row, ControllerKind kind);
    void StopListening();
    bool IsListening() const { return _listening; }
    /// The names of the rows that lost their key to the last change.
    const std::vector<std::string>& Robbed() const { return _robbed; }

    /// Translations into the current language, by English text.
    std::map<std::string, std::string> Labels;
    std::string Label(const std::string& text) const;

    Signal<> Changed;
    /// Raised with the name of the control that was pressed. Listening continues.
    Signal<const std::string&> Refused;
    Signal<> Closed;

    static void Describe(TypeOf<ControlMapper>&) {}
    void OnFrame() override;
    void OnDisabled() override;

private:
    std::string nameOf(const Controller& controller, int element, AxisRange range) const;
    bool isTaken(const Controller& controller, int element) const;
    void serve(const Controller& controller, ElementMapping mapping);

    std::vector<ControlMap> _before;
    KeyboardLayout _layoutBefore;
    std::vector<std::string> _robbed;
    Row _row{};
    ControllerKind _kind = ControllerKind::Keyboard;
    double _listensSince = 0;
    bool _open = false;
    bool _listening = false;
};

} // namespace tarnwick
