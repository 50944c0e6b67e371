#include "fishing/fish/fish_animator.h"

#include "common/drawing_facts.h"
#include "engine/random.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace tidewake {

static FishAnimationSettings SettingsOf(JsonNode fish) {
    FishAnimationSettings settings;
    std::string kind;
    if (!fish || !fish.Member("swims").Read(kind)) return settings;
    JsonNode facts = DrawingFacts::Of("swimming", kind.c_str());
    detail::JsonReader::Read(facts, settings);
    std::vector<Curve::Key> bends;
    for (JsonNode item : facts.Member("EfficiencyCurve").Items()) {
        Vec2 key = DrawingFacts::Point(item);
        bends.push_back({key.X, key.Y});
    }
    settings.EfficiencyCurve = Curve(std::move(bends));
    return settings;
}

FishAnimator& FishAnimator::Setup(const std::string& folder, const char* fishId) {
    JsonNode facts = DrawingFacts::Of("fish", fishId), parts = facts ? facts.Member("parts") : facts;
    auto at = [&](const char* part) { return DrawingFacts::Point(parts ? parts.Member(part) : parts); };
    auto add = [&](const char* name) -> SceneObject* {
        const Picture* picture = Resources::FindPicture(folder + "/" + name);
        if (!picture) return nullptr;
        SceneObject& part = Object().NewChild(name);
        part.SetLayer(Object().Layer());
        part.SetPosition(at(name));
        part.Add<SpriteRenderer>().Setup(picture);
        return &part;
    };
    _finBack = add("finBack");
    SceneObject& body = Object().NewChild("Body");
    _body = &body.Add<MeshRenderer>();
    BuildMesh(*Resources::GetPicture(folder + "/body"));
    _mouthClosed = add("mouth");
    _mouthOpen = add("mouthOpen");
    _finFront = add("finFront");
    _mouth = DrawingFacts::Point(facts ? facts.Member("mouth") : facts, {-0.45f * _size.X, 0});
    SetMouthOpened(false);
    Settings = SettingsOf(facts);
    _time = _angle = Random::Global().Float(0, 10); // random, so that fish don't move in step
    return *this;
}

void FishAnimator::BuildMesh(const Picture& picture) {
    _size = picture.Size();
    size_t columns = std::max(size_t(2), size_t(std::ceil(_size.X / VERTEX_SPACING)));
    Vec2 uvMin = picture.UvMin(), uvMax = picture.UvMax();
    Mesh& mesh = _body->Shape;
    mesh.Clear();
    for (size_t i = 0; i < columns; ++i) {
        float share = float(i) / float(columns - 1), x = (share - 0.5f) * _size.X;
        mesh.Vertices.push_back({{x, -_size.Y / 2}, {Lerp(uvMin.X, uvMax.X, share), uvMin.Y}, WHITE});
        mesh.Vertices.push_back({{x, _size.Y / 2}, {Lerp(uvMin.X, uvMax.X, share), uvMax.Y}, WHITE});
    }
    for (size_t i = 0; i + 1 < columns; ++i)
        for (size_t corner : {2 * i, 2 * i + 3, 2 * i + 2, 2 * i, 2 * i + 1, 2 * i + 3})
            mesh.Indices.push_back(uint16_t(corner));
    auto material = std::make_shared<Material>("Sprites/Default");
    material->SetMainTexture(picture.Texture());
    _body->SetSharedMaterial(std::move(material));
}

void FishAnimator::SetMouthOpened(bool opened) {
    if (_mouthOpen.Live()) _mouthOpen->SetActive(opened);
    if (_mouthClosed.Live()) _mouthClosed->SetActive(!opened);
}

void FishAnimator::OnUpdate() {
    if (!IsVisible()) return;
    float step = Scene().Time().Step;
    _speed = Lerp(_speed, _speedSet, std::min(1.f, step * 3));
    _time += _speed * step;

    auto& vertices = _body->Shape.Vertices;
    size_t columns = vertices.size() / 2;
    float x = -_size.X / 2, width = _size.X / float(columns - 1);
    for (size_t i = 0; i < columns; ++i) {
        vertices[2 * i].Position.X = x;
        float share = float(i) / float(columns);
        float wave = std::sin(2 * PI * Settings.AnimationFrequency * (share * Settings.AnimationCycles + _time));
        float angle = Settings.EfficiencyCurve.At(share) * wave * Settings.AnimationAmplitude * DEGREES * _speed * 0.5f;
        x += width * std::cos(angle);
    }
    // The mouth is a separate picture, and stays in place. Shift the waving body so that it always meets the mouth.
    auto mouth = size_t(std::clamp((_mouth.X + _size.X / 2) / width, 0.f, float(columns - 1)));
    float slip = width * float(mouth) - _size.X / 2 - vertices[2 * mouth].Position.X;
    for (size_t i = 0; i < columns; ++i) vertices[2 * i + 1].Position.X = vertices[2 * i].Position.X += slip;

    _angle += step * Settings.FinFrequency * _speed * _speed * 2 * PI;
    float turn = Settings.FinAmplitude * FinBoost * std::sin(_angle);
    if (_finFront.Live()) _finFront->SetRotation(turn);
    if (_finBack.Live()) _finBack->SetRotation(turn);
}

}
