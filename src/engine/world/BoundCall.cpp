/*
 * Finds a method named in data at the moment of the call. The text is split at its first dot, the
 * target's components are tried in order, and the first match runs inside World's guard. A call
 * that finds no object or method ends in a warning.
 */
#include "engine/world/BoundCall.h"
#include "engine/world/App.h"
#include <set>

namespace tarnwick
{

namespace
{
struct UnansweredCalls
{
    std::set<std::string> Names;
};

void skip(const std::string& what)
{
    // insert gives false for a text already in the set, so a button pressed a hundred times warns
    // once.
    if (App::Current().Kept<UnansweredCalls>().Names.insert(what).second)
        TheLog().Warning(what);
}
} // namespace

void BoundCall::Describe(TypeOf<BoundCall>& type)
{
    type.Field("Target", &BoundCall::Target);
    type.Field("Method", &BoundCall::Method);
    type.Field("Argument", &BoundCall::Argument);
}

void BoundCall::operator()(const Node& value) const
{
    if (Method.empty())
        return;
    Object* target = Target;
    if (!target)
        return skip("there is no object to call '" + Method + "' on");
    // "MainMenu.Open" gives the type "MainMenu" and the name "Open"; plain "Open" leaves the type
    // empty, which admits every component.
    size_t dot = Method.find('.');
    std::string_view type = dot == std::string::npos ? std::string_view() : std::string_view(Method).substr(0, dot);
    std::string_view name = std::string_view(Method).substr(dot == std::string::npos ? 0 : dot + 1);
    for (Component* component : target->Components())
    {
        const MethodInfo* method =
            type.empty() || component->Type().Name == type ? component->Type().FindMethod(name) : nullptr;
        if (!method)
            continue;
        App& app = App::Current();
        // The cast to void* gives the address of the complete object, which can differ from the
        // Component pointer under multiple inheritance.
        app.World.Guard(
            *component, std::string(name).c_str(),
            [&] { method->Call(app.Types, dynamic_cast<void*>(component), Argument.IsNone() ? value : Argument); });
        return;
    }
    skip("'" + target->Path() + "' has no component with the method '" + Method + "'");
}

void CallAll(const std::vector<BoundCall>& calls, const Node& value)
{
    for (size_t i = 0; i < calls.size(); ++i)
    {
        BoundCall call = calls[i]; // a copy, because the call may change the list
        call(value);
    }
}

} // namespace tarnwick
