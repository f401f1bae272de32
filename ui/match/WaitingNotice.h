#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Tells the player what the match waits for, or where he is to go. It shows its panel only while there is something
/// to tell.
class WaitingNotice : public Component
{
public:
    Ref<Object> Panel;
    Ref<Label> Text;

    static void Describe(TypeOf<WaitingNotice>& type);

    void OnFrame() override;

private:
    /// What is true only for a moment need not be read.
    std::string _news;
    double _since = 0;
};

} // namespace tarnwick
