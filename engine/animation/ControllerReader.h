#pragma once
#include "engine/animation/AnimatorController.h"

namespace tarnwick
{

class App;

/// Reads an .animator file, and those that it is like; docs/animation.md describes them.
class ControllerReader
{
public:
    ControllerReader(App& app, std::string file) : _app(app), _file(std::move(file)) {}
    std::shared_ptr<AnimatorController> Read(const std::string& text);

private:
    /// A state or a group of them while the file is read.
    struct Draft
    {
        const Node* Source;
        const Draft* Group; // that it lies in
        std::string Path;
        int State; // of a group: the one that it starts with
        bool IsGroup;
    };

    Node parse(const std::string& file, const std::string& text);
    void readLayer(std::string name, const Node& node);
    int readGroup(const Node& node, const Draft& group, AnimatorController::Layer& layer);
    void readMotion(const std::string& name, const Node& node, AnimatorController::State& state);
    void readTransitions(const Draft& draft, AnimatorController::Layer& layer);
    void addTransition(const Draft& of, const Node& node, int to, float at, const Node* when,
                       AnimatorController::State& state);
    AnimatorController::Condition readCondition(std::string_view text, const Node& at);
    std::shared_ptr<AnimationClip> findClip(const Node& node, const std::string& name);
    int addClip(std::shared_ptr<AnimationClip> clip);
    int parameter(std::string_view name, const Node& at) const;
    int target(const std::string& name, const Node& at, const AnimatorController::Layer& layer) const;
    const Node* inherited(const Draft& draft, const char* member) const;

    /// Each file's lines are counted from its own start, so that a mistake is told where it stands.
    const std::string& fileOf(const Node& node) const;
    [[noreturn]] void fail(const Node& at, const std::string& what) const;
    void expectMembers(const Node& node, std::initializer_list<std::string_view> known) const;
    const std::string& text(const Node& node) const;
    float number(const Node& node) const;

    App& _app;
    std::string _file;
    std::vector<std::string> _files;
    std::shared_ptr<AnimatorController> _made;
    std::vector<const Node*> _patterns;
    std::vector<std::unique_ptr<Draft>> _drafts; // of the layer being read
};

} // namespace tarnwick
