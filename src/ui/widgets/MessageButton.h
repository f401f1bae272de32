#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Lets a button on any panel show a message. The button must call "Show".
class MessageButton : public Component
{
public:
    /// Text ids.
    std::string Title, Text;

    static void Describe(TypeOf<MessageButton>& type);

    void Show();
};

} // namespace tarnwick
