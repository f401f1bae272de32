#pragma once
#include "engine/input/InputPlayer.h"
#include "engine/world/Component.h"
#include <map>

namespace tarnwick
{

/// The remapping screen without its looks: a table with a row for each thing to do and a column for each kind of
/// controller. Changes work at once; closing keeps them or takes them back.
class ControlMapper : public Component
{
public:
    struct Row
    {
        int Action;
        /// The lower end of an axis.
        bool IsNegative;
        std::string Name;
    };
    /// Both ends of each axis that may be mapped, and each button.
    std::vector<Row> Rows() const;
    /// What serves a row: "W", "W, Up" or one end of an axis, "Left Y -"; empty for nothing.
    std::string Elements(const Row& row, ControllerKind kind) const;

    /// Of the mouse, as the view does. All others wait for a button or the wheel.
    bool TakesMovement(const Row& row) const;

    void Open();
    bool IsOpen() const { return _open; }
    void Close(bool save);
    /// Back to the mappings that the game comes with.
    void Reset();

    /// The next key, button or stick of that kind serves the row, in place of what did. Another row loses it if both
    /// can be wanted at the same moment. A key that the player may not take from its action, such as the one that
    /// pauses the game, is Refused. Escape leaves things as they are, and so do five seconds without an answer.
    void Listen(const Row& row, ControllerKind kind);
    void StopListening();
    bool IsListening() const { return _listening; }
    void Clear(const Row& row, ControllerKind kind);
    /// The names of the rows from which the last answer took its key.
    const std::vector<std::string>& Robbed() const { return _robbed; }

    /// Texts of the present language by English text.
    std::map<std::string, std::string> Labels;
    std::string Label(const std::string& text) const;

    Signal<> Changed;
    /// With the name of what was pressed. It goes on listening.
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
    std::vector<std::string> _robbed;
    Row _row{};
    ControllerKind _kind = ControllerKind::Keyboard;
    double _listensSince = 0;
    bool _open = false;
    bool _listening = false;
};

} // namespace tarnwick
