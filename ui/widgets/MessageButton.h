#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Lets a button of any panel show a message: the button calls "Show".
class MessageButton : public Component
{
public:
    /// Ids of texts.
    std::string Title, Text;

    static void Describe(TypeOf<MessageButton>& type);

    void Show();
};

} // namespace tarnwick
