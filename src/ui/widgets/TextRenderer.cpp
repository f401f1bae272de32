#include "ui/widgets/TextRenderer.h"

#include "engine/render/Camera.h"
#include "engine/ui/Font.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Painter.h"
#include "engine/ui/TextLayout.h"

namespace tarnwick
{

void TextRenderer::Describe(TypeOf<TextRenderer>& type)
{
    using T = TextRenderer;
    type.Field("TextContent", &T::TextContent);
    type.Field("TextColor", &T::TextColor);
    type.Field("BorderColor", &T::BorderColor);
    type.Field("OutlinePadding", &T::OutlinePadding);
}

void TextRenderer::OnStarted()
{
    _font = App::Current().Resources.Load<Font>("ui/fonts/Text");
    App::Current().Get<Interface>().DrawingAbove.Add(this, &TextRenderer::draw);
}

void TextRenderer::draw(Painter& painter)
{
    constexpr float size = 20;
    const Camera* camera = Camera::Main();
    if (!camera || !_font || !IsActiveAndEnabled())
        return;
    const Vector3 place = camera->ToPixels(Position());
    if (place.Z <= 0)
        return;
    const float width = TextLayout(TextContent, {.Font = _font.get(), .Size = size, .Markup = false}).Width;
    const Vector2 pen(place.X - width / 2, -place.Y - _font->Ascent() * size);
    for (float x : {-1.0f, 0.0f, 1.0f})
        for (float y : {-1.0f, 0.0f, 1.0f})
            if (x != 0 || y != 0)
                painter.Text(TextContent, _font, size, pen + Vector2(x, y) * static_cast<float>(OutlinePadding),
                             BorderColor);
    painter.Text(TextContent, _font, size, pen, TextColor);
}

} // namespace tarnwick
