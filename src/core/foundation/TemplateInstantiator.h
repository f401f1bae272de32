#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A placeholder that replaces itself with a copy of a template on start. In the level editor it stays.
class TemplateInstantiator : public Component
{
public:
    Ref<Object> Template;
    /// True if the copy gets the placeholder's own scale.
    bool UseScale = false;

    static void Describe(TypeOf<TemplateInstantiator>& type);
    void OnStarted() override;
    virtual void OnTemplateInstantiated(Object& /*instance*/) {}
};

} // namespace tarnwick
