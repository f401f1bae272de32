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
    /// What serves a row: "W", "W, Up", "Left Y" or one end of it, "Left Y -"; empty for nothing.
    std::string Elements(const Row& row, ControllerKind kind) const;

    void Open();
    bool IsOpen() const { return _open; }
    void Close(bool save);
    /// Back to the mappings that the game comes with.
    void Reset();

    /// The next key, button or stick of that kind serves the row, in place of what did; another row that used it loses
    /// it, the menus' own actions never. Escape leaves things as they are, and so do five seconds without an answer.
    void Listen(const Row& row, ControllerKind kind);
    void StopListening();
    bool IsListening() const { return _listening; }
    void Clear(const Row& row, ControllerKind kind);

    /// Texts of the present language by English text.
    std::map<std::string, std::string> Labels;
    std::string Label(const std::string& text) const;

    Signal<> Changed;
    Signal<> Closed;

    static void Describe(TypeOf<ControlMapper>&) {}
    void OnFrame() override;
    void OnDisabled() override;

private:
    void serve(const Controller& controller, ElementMapping mapping);

    std::vector<ControlMap> _before;
    Row _row{};
    ControllerKind _kind = ControllerKind::Keyboard;
    double _listensSince = 0;
    bool _open = false;
    bool _listening = false;
};

} // namespace tarnwick
