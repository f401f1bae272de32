#include "engine/render/Renderer.h"
#include <stdexcept>

namespace tarnwick
{

class Renderer::Drawing
{
public:
    Figures Last;
};

Renderer::Renderer(App&, const RendererSettings&) : _drawing(std::make_unique<Drawing>())
{
    throw std::runtime_error("this build cannot draw yet");
}

Renderer::~Renderer() = default;

void Renderer::Resize(int, int) {}
void Renderer::SetVSync(int) {}
void Renderer::SetOverlay(OverlayFrame) {}
void Renderer::DrawInWorld(const OverlayFrame&, const Matrix&, int) {}
void Renderer::DrawCrowd(const std::shared_ptr<Mesh>&, const std::shared_ptr<Material>&, std::span<const Matrix>, int)
{
}
const std::vector<QualityLevel>& Renderer::QualityLevels()
{
    static const std::vector<QualityLevel> levels{{"Fastest", ShadowQuality::None, false, false},
                                                  {"Simple", ShadowQuality::Hard, false, true},
                                                  {"Good", ShadowQuality::Soft, true, true}};
    return levels;
}
void Renderer::SetQuality(int level) { _quality = level; }
std::shared_ptr<Texture> Renderer::ReadPixels() { return nullptr; }
std::shared_ptr<Texture> Renderer::ReadPixels(const Texture&) { return nullptr; }
const Renderer::Figures& Renderer::LastFrame() const { return _drawing->Last; }
void Renderer::OnDraw() {}

} // namespace tarnwick
