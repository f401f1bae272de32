#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Font;
class Painter;

/// Draws an outlined word at its object's position on the screen, on top of everything else. It needs no panel.
class TextRenderer : public Component
{
public:
    std::string TextContent;
    Colour TextColor{0, 1, 0, 1};
    Colour BorderColor{0, 0, 0, 1};
    /// In pixels.
    int OutlinePadding = 2;

    static void Describe(TypeOf<TextRenderer>& type);

    void OnStarted() override;

private:
    void draw(Painter& painter);

    std::shared_ptr<Font> _font;
};

} // namespace tarnwick
