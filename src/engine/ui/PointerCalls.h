#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// Calls methods named in data when the pointer does something to its element.
class PointerCalls final : public Component, public PointerReceiver
{
public:
    std::vector<BoundCall> Enter, Exit, Down, Up, Click;

    static void Describe(TypeOf<PointerCalls>& type);

    void OnPointerEnter(const PointerEvent&) override { CallAll(Enter); }
    void OnPointerExit(const PointerEvent&) override { CallAll(Exit); }
    void OnPointerDown(const PointerEvent&) override { CallAll(Down); }
    void OnPointerUp(const PointerEvent&) override { CallAll(Up); }
    void OnPointerClick(const PointerEvent&) override { CallAll(Click); }
};

} // namespace tarnwick
