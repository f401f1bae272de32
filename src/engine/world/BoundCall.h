#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A method of a component, named in data. Buttons, clips and animation keys call methods this way.
/// { "Target": "Menu", "Method": "Open", "Argument": "Credits" }
class BoundCall
{
public:
    /// The object whose component is called.
    Ref<Object> Target;
    /// The first component with this method is called. "MainMenu.Open" considers only components of the class MainMenu.
    std::string Method;
    /// A constant: true or false, a number, a text, or an enumerator by name. Without one, the method gets the value
    /// that the caller passes.
    Node Argument;

    static void Describe(TypeOf<BoundCall>& type);

    /// Calls the method, on inactive objects too. `value` is what the caller passes, such as a slider's position or the
    /// text that was typed; methods without arguments ignore it. A method that does not exist is logged once and
    /// skipped. An exception ends the call and is logged.
    void operator()(const Node& value = {}) const;
};

/// Calls all of them, in order.
void CallAll(const std::vector<BoundCall>& calls, const Node& value = {});

} // namespace tarnwick
