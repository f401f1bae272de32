#pragma once
#include "core/localization/LocalizedTextField.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Describes what a key does, in the player's language if there is a translation.
class GenericKeyboardHint : public Component
{
public:
    Ref<Label> DescriptionLabel;
    Ref<tarnwick::LocalizedTextField> LocalizedTextField;

    static void Describe(TypeOf<GenericKeyboardHint>& type);
    void Show(const std::string& descriptionText);
};

} // namespace tarnwick
