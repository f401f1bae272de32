#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Label;
class Rectangle;

/// Tells players in a match who has left or come back, and when their own connection hangs.
class MatchNews : public Component
{
public:
    Ref<Object> Panel;
    Ref<Label> Text;
    /// Elements at the upper edge, from top to bottom. The messages are placed below those that are in their way.
    std::vector<Ref<Rectangle>> KeepsBelow;

    static void Describe(TypeOf<MatchNews>& type);

    void OnFrame() override;

private:
    std::string describeSilence() const;
    void lookWhoIsThere();
    void takePlace();

    /// Maps player ids to whether that player is connected.
    std::map<std::string, bool> _players;
    std::string _news;
    double _newsEnd = 0;
};

} // namespace tarnwick
