#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Describes a control while the pointer is over it. Used on buttons that only have an icon, and on inspector rows
/// whose name does not say enough.
class SignTip final : public Component, public PointerReceiver
{
public:
    /// Text id.
    std::string Text;

    static void Describe(TypeOf<SignTip>& type) { type.Field("Text", &SignTip::Text); }

    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent&) override { hide(); }
    void OnDisabled() override { hide(); }

private:
    void hide();

    bool _isShown = false;
};

} // namespace tarnwick
