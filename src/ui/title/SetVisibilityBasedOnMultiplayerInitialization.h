#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Shows its object only while the player is logged in to the backend, or only while they are not.
class SetVisibilityBasedOnMultiplayerInitialization : public Component
{
public:
    bool ShowWhenInitialized = false;
    /// Shows why a login has failed. Optional.
    Ref<Label> ErrorLabel;

    static void Describe(TypeOf<SetVisibilityBasedOnMultiplayerInitialization>& type);

    void OnCreated() override;

private:
    void refresh();
    void refreshAfterFailure();
};

} // namespace tarnwick
