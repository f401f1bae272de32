#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Shows its object while the backend knows the player, or while it does not.
class SetVisibilityBasedOnMultiplayerInitialization : public Component
{
public:
    bool ShowWhenInitialized = false;
    /// Tells why a login has failed; may be none.
    Ref<Label> ErrorLabel;

    static void Describe(TypeOf<SetVisibilityBasedOnMultiplayerInitialization>& type);

    void OnCreated() override;

private:
    void refresh();
    void refreshAfterFailure();
};

} // namespace tarnwick
