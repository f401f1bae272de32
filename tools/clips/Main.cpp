#include "core/audio/AudioLibrary.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/app/Engine.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "game/Game.h"
#include "robot/model/CharacterModel.h"
#include <algorithm>
#include <cstdio>
#include <iostream>

// Films a robot's model: one row of pictures per viewpoint, one column per moment. The ground has tiles of one unit, so
// that sliding feet show.

using namespace tarnwick;

namespace
{
constexpr double tick = 1.0 / 60;

/// For example "0.5:legs.IsMoving=1", "0:upper=StrikeRight" or "1:speed=12".
struct Cue
{
    double At;
    std::string What, Value;
};

struct Film
{
    std::string File, Model;
    double From = 0, To = 1;
    int Columns = 8, Width = 240, Height = 260;
    std::vector<std::string> Views{"side", "front", "player"};
    std::vector<Cue> Cues;
    /// Values above 1 make room for long weapons.
    float Wide = 1;
    /// Objects whose positions are printed each tick.
    std::vector<std::string> Traced;
};

Film read(const std::vector<std::string>& words)
{
    Film film{words.at(0), words.at(1)};
    for (size_t i = 2; i < words.size(); ++i)
    {
        auto number = [&] { return std::stod(words.at(++i)); };
        if (words[i] == "--from")
            film.From = number();
        else if (words[i] == "--to")
            film.To = number();
        else if (words[i] == "--pictures")
            film.Columns = static_cast<int>(number());
        else if (words[i] == "--size")
            film.Width = static_cast<int>(number()), film.Height = static_cast<int>(number());
        else if (words[i] == "--wide")
            film.Wide = static_cast<float>(number());
        else if (words[i] == "--trace")
            film.Traced = Split(words.at(++i), ',');
        else if (words[i] == "--views")
            film.Views = Split(words.at(++i), ',');
        else
        {
            const size_t colon = words[i].find(':'), equals = words[i].find('=');
            film.Cues.push_back({std::stod(words[i].substr(0, colon)), words[i].substr(colon + 1, equals - colon - 1),
                                 words[i].substr(equals + 1)});
        }
    }
    return film;
}

void makeStage(App& app)
{
    app.World.Create("Transitions").Add<SceneTransitionManager>();
    AudioLibrary::Load(); // for the sound of footsteps
    app.World.Instantiate(*app.Resources.Template("audio/AudioManager"));
    Object& sun = app.World.Create("Sun");
    sun.SetLocalEuler({48, 205, 0});
    Light& light = sun.Add<Light>();
    light.Kind = Light::Form::Sun, light.Colour = {1, 0.92f, 0.8f}, light.Intensity = 1.2f, light.ShadowStrength = 0.7f;
    Environment& environment = app.World.Create("Sky").Add<Environment>();
    environment.AmbientFromSky = false, environment.AmbientColour = {0.42f, 0.46f, 0.56f};

    auto ground = std::make_shared<Mesh>();
    for (int x = -10; x < 10; ++x)
        for (int z = -30; z < 50; ++z)
        {
            const auto shade = static_cast<uint8_t>((x + z) & 1 ? 92 : 70);
            ground->Add(*Mesh::MakeBox({1, 0.2f, 1}, {shade, shade, static_cast<uint8_t>(shade + 14), 255}),
                        Matrix::Of({x + 0.5f, -0.1f, z + 0.5f}, {}, {1, 1, 1}));
        }
    ground->Changed();
    app.World.Create("Ground").Add<MeshRenderer>().Mesh = ground;
}

/// Where the camera is and what it looks at, relative to the robot.
std::pair<Vector3, Vector3> viewpoint(const std::string& view)
{
    if (view == "front")
        return {{1.75f, 3, 11.5f}, {0, 2.1f, 0}};
    if (view == "back")
        return {{0, 3.25f, -11.5f}, {0, 2.1f, 0}};
    if (view == "player")
        return {{1.25f, 5.75f, -9}, {0, 2.9f, 1.5f}};
    if (view == "above")
        return {{0, 13.75f, -0.5f}, {0, 2.1f, 0}};
    return {{11.5f, 2.75f, 0.75f}, {0, 2.1f, 0}};
}

class Director
{
public:
    Director(App& app, const Film& film)
        : _app(app), _film(film), _camera(app.World.Create("Eye").Add<Camera>()), _robot(app.World.Create("Robot"))
    {
        _camera.Self().Tag = "MainCamera";
        _camera.FieldOfView = 27;
        _camera.Behind = Camera::Backdrop::Colour;
        _camera.Background = {0.09f, 0.1f, 0.13f};
        Object* model = app.Resources.Template(film.Model);
        if (!model)
            throw std::runtime_error("there is no model " + film.Model);
        _model = app.World.Instantiate(*model, _robot).Find<CharacterModel>();
    }

    void Shoot()
    {
        Renderer& renderer = _app.Get<Renderer>();
        const int columns = _film.Columns, rows = static_cast<int>(_film.Views.size());
        const int width = _film.Width, height = _film.Height;
        std::vector<Colour32> sheet(static_cast<size_t>(columns * width * rows * height));
        for (int column = 0; column < columns; ++column)
        {
            const double at = _film.From + (_film.To - _film.From) * column / std::max(1, columns - 1);
            while (_now + tick / 2 < at)
                step();
            for (int row = 0; row < rows; ++row)
            {
                const auto [from, to] = viewpoint(_film.Views[static_cast<size_t>(row)]);
                _camera.Self().SetPosition(_robot.Position() + to + (from - to) * _film.Wide);
                _camera.Self().LookAt(_robot.Position() + to);
                _app.Frame(0);
                const std::shared_ptr<Texture> picture = renderer.ReadPixels();
                for (int y = 0; y < height; ++y)
                    std::copy_n(picture->Pixels().begin() + y * picture->Width(), width,
                                sheet.begin() + ((row * height + y) * columns + column) * width);
            }
        }
        Texture::Make(columns * width, rows * height, sheet.data())->WritePng(_film.File);
    }

private:
    void step()
    {
        for (const Cue& cue : _film.Cues)
            if (cue.At >= _now - tick / 2 && cue.At < _now + tick / 2)
                follow(cue);
        _robot.SetPosition(_robot.Position() + _velocity * static_cast<float>(tick));
        _robot.Turn(_turn * static_cast<float>(tick), Vector3::Up());
        _app.Frame(tick);
        // In the game, robots do this themselves.
        _model->SpineTransform->SetLocalPose(_model->LegsTransform->LocalPosition(),
                                             _model->LegsTransform->LocalRotation());
        _now += tick;
        if (!_film.Traced.empty() && _now >= _film.From)
            trace();
    }

    void trace() const
    {
        std::printf("%.3f", _now);
        for (const std::string& name : _film.Traced)
            for (const Component* holder : _robot.AllBelow<Component>())
                if (const Object* traced = holder->Self().ChildNamed(name))
                {
                    const Vector3 at = traced->Position() - _robot.Position();
                    std::printf("  %s %5.2f %5.2f %5.2f", name.c_str(), at.X, at.Y, at.Z);
                    break;
                }
        std::printf("\n");
    }

    void follow(const Cue& cue)
    {
        const std::string& what = cue.What;
        if (what == "speed")
            _velocity.Z = std::stof(cue.Value);
        else if (what == "aside")
            _velocity.X = std::stof(cue.Value);
        else if (what == "rise")
            _velocity.Y = std::stof(cue.Value);
        else if (what == "turn")
            _turn = std::stof(cue.Value);
        else if (what == "aim")
            _model->TorsoTransform->SetLocalEuler({std::stof(cue.Value), 0, 0});
        else if (what == "weapon")
        {
            tarnwick::WeaponType type = WeaponType::None;
            EnumValue(cue.Value, type);
            // these two are carried together with other weapons
            if (type != WeaponType::Shield && type != WeaponType::DualHammer)
                _model->SetAllWeaponModelsInactive();
            _model->ShowAllWeaponModelsForType(type);
        }
        else if (what == "controller")
            _model->SetUpperAnimator(_app.Resources.Load<AnimatorController>(cue.Value));
        else if (what == "both")
            _model->PlayUpper(cue.Value), _model->PlayLegs(cue.Value);
        else if (what == "upper")
            _model->PlayUpper(cue.Value);
        else if (what == "legs")
            _model->PlayLegs(cue.Value);
        else if (what.starts_with("both."))
        {
            _model->SetUpperFloat(what.substr(5), std::stof(cue.Value));
            _model->SetLegsFloat(what.substr(5), std::stof(cue.Value));
        }
        else if (what.starts_with("upper."))
            _model->SetUpperFloat(what.substr(6), std::stof(cue.Value));
        else if (what.starts_with("legs."))
            _model->SetLegsFloat(what.substr(5), std::stof(cue.Value));
        else
            throw std::runtime_error("there is no cue '" + what + "'");
    }

    App& _app;
    const Film& _film;
    Camera& _camera;
    Object& _robot;
    Ref<CharacterModel> _model;
    Vector3 _velocity;
    float _turn = 0;
    double _now = 0;
};
} // namespace

int main(int count, char** values)
try
{
    if (count < 3)
    {
        std::cerr
            << "film_clips PNG MODEL [--from 0] [--to 1] [--pictures 8] [--size 240 260] [--views side,front,player]\n"
               "    [--wide 2] [--trace Tip,Head]\n"
               "    [SECOND:legs=STATE] [SECOND:upper=STATE] [SECOND:legs.PARAMETER=1] [SECOND:speed=12] …\n";
        return 2;
    }
    const Film film = read({values + 1, values + count});
    App app({.Data = DataFolders(), .Saves = "/dev/null", .Seed = 1});
    AddEngine(app, {.Window = true, .Width = film.Width, .Height = film.Height});
    AddGame(app);
    App::Entered here(app);
    makeStage(app);
    Director(app, film).Shoot();
    return 0;
}
catch (const std::exception& error)
{
    std::cerr << "film_clips: " << error.what() << "\n";
    return 1;
}
