#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// On a button that shows a sign and no word, or on a line of the inspector whose name does not tell all: says what it
/// does while the pointer rests on it.
class SignTip final : public Component, public PointerReceiver
{
public:
    /// An id.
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
