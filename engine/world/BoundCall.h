#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A method of a component, named in data: what a button, a clip or an animation key calls.
/// { "Target": "Menu", "Method": "Open", "Argument": "Credits" }
class BoundCall
{
public:
    /// Whose component answers.
    Ref<Object> Target;
    /// The first component that has it is called; "MainMenu.Open" asks for one class.
    std::string Method;
    /// A constant: true or false, a number, a text, or an enumerator by name. Without one the method is given what the
    /// caller has to say.
    Node Argument;

    static void Describe(TypeOf<BoundCall>& type);

    /// `value` is what the caller has to say: where a slider stands, what was typed. A method without arguments needs
    /// none. Reaches inactive objects too. A name that nobody answers to is logged once and skipped; errors end the
    /// call and are logged.
    void operator()(const Node& value = {}) const;
};

/// Calls all of them, in order.
void CallAll(const std::vector<BoundCall>& calls, const Node& value = {});

} // namespace tarnwick
