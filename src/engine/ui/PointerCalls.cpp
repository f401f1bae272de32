/*
 * Makes the call lists for the pointer events available to data by name; the class's handlers run
 * them.
 */
#include "engine/ui/PointerCalls.h"

namespace tarnwick
{

void PointerCalls::Describe(TypeOf<PointerCalls>& type)
{
    type.Field("Enter", &PointerCalls::Enter);
    type.Field("Exit", &PointerCalls::Exit);
    type.Field("Down", &PointerCalls::Down);
    type.Field("Up", &PointerCalls::Up);
    type.Field("Click", &PointerCalls::Click);
}

} // namespace tarnwick
