#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A placeholder that gives way to a copy of a template when it starts. In the level editor it stays.
class TemplateInstantiator : public Component
{
public:
    Ref<Object> Template;
    /// The copy takes over the placeholder's own scale.
    bool UseScale = false;

    static void Describe(TypeOf<TemplateInstantiator>& type);
    void OnStarted() override;
    virtual void OnTemplateInstantiated(Object& /*instance*/) {}
};

} // namespace tarnwick
