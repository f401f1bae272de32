#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Beside a Button: opens an address of the web.
class WebLinkButton : public Component
{
public:
    std::string URL;

    static void Describe(TypeOf<WebLinkButton>& type);
    void OnClicked();
};

} // namespace tarnwick
