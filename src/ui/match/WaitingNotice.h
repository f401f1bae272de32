#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Tells players what the match is waiting for, or where they have to go. The panel is shown only if there is something
/// to say.
class WaitingNotice : public Component
{
public:
    Ref<Object> Panel;
    Ref<Label> Text;

    static void Describe(TypeOf<WaitingNotice>& type);

    void OnFrame() override;

private:
    /// The latest message. It is shown once it has stayed the same for a moment, since nobody needs to read shorter
    /// ones.
    std::string _news;
    double _since = 0;
};

} // namespace tarnwick
