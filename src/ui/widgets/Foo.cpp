#include "ui/widgets/Foo.h"

#include "core/input/InputExtension.h"
#include "engine/input/Input.h"

namespace tarnwick
{

void Foo::Describe(TypeOf<Foo>& type)
{
    type.Field("button", &Foo::button);
    type.Field("canmove", &Foo::canmove);
}

void Foo::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if (input.IsMouseHeld(button) && !InputExtension::IsMouseRaycastUI(""))
        canmove = true;
    else if (input.MouseWentUp(button))
        canmove = false;
}

} // namespace tarnwick
