#include "fishing/fisher/fisher_rig.h"

#include "common/drawing_facts.h"
#include "common/text_format.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/boat/boat_entity.h"

#include <map>

namespace tidewake {

namespace {

constexpr const char* FACES[] = {"Normal", "Struggle", "BigStruggle", "Sad", "Happy", "Excited"};

std::string Text(JsonNode node, const char* member) {
    std::string text;
    if (JsonNode value = node.Member(member)) value.Read(text);
    return text;
}

// How a drawn pose is animated
struct PoseMotion {
    const char* Clip;
    const char* Pose;
    float Length;       // seconds
    const char* Next;   // the clip that follows; if null, this clip repeats
    float Sway, Rhythm; // how many degrees the body and the arms swing to each side, and how often per clip
    float Hop = 0;      // height of the jumps, in world units
};
constexpr PoseMotion POSE_MOTIONS[] = {
    {"normal", "normal", 2.4f, nullptr, 2, 1},
    {"struggle", "struggle", 0.5f, nullptr, 4, 1},
    {"bigStruggle", "bigStruggle", 0.35f, nullptr, 7, 1},
    {"dash", "struggle", 0.3f, "normal", 7, 1},
    {"sad", "sad", 2.2f, "normal", 3, 2},
    {"happy", "happy", 1.6f, "normal", 8, 4, 0.18f},
    {"excited", "excited", 1.2f, "normal", 10, 4, 0.25f},
    {"noRodSad", "sad", 2.2f, nullptr, 3, 1},
    {"noRodHappy", "happy", 1.6f, nullptr, 8, 4, 0.15f},
    {"noRodIdle", "normal", 2.4f, nullptr, 2, 1},
};

const std::map<std::string, std::string>& Paths() { // path from the rig to each joint, by the joint's name
    static const std::map<std::string, std::string> paths = [] {
        std::map<std::string, std::string> found{{"feet", ""}};
        for (JsonNode joint : DrawingFacts::Of("fisher").Member("joints").Items()) {
            std::string parent = found[Text(joint, "parent")], name = Text(joint, "name");
            found[name] = parent.empty() ? name : parent + "/" + name;
        }
        return found;
    }();
    return paths;
}

Curve Swing(float middle, float width, float length, float swings) {
    std::vector<Curve::Key> keys;
    for (int i = 0; i <= int(swings * 2); ++i)
        keys.push_back({length * float(i) / (swings * 2), middle + (i % 2 ? width : -width)});
    return Curve(std::move(keys));
}

float TurnOf(const char* pose, const char* joint) {
    double degrees = 0;
    if (JsonNode turn = DrawingFacts::Of("fisher").Member("poses").Member(pose).Member("turns").Member(joint))
        turn.Read(degrees);
    return float(degrees);
}

void ShowFace(AnimationClip& clip, const std::string& face) {
    for (const char* known : FACES)
        for (const char* part : {"eyes", "mouth"})
            clip.Tracks.push_back(
                {Paths().at(part) + "/" + part + known, Channel::Shown, ToLower(known) == ToLower(face) ? 1.f : 0.f});
}

AnimationClip PoseClip(const PoseMotion& motion) {
    AnimationClip clip{
        .Name = motion.Clip, .Length = motion.Length, .Loop = !motion.Next, .Next = motion.Next ? motion.Next : ""};
    // The rod turns in the opposite direction to the hip and the arms, so that its tip stays still.
    constexpr std::pair<const char*, float> SHARES[] = {
        {"hip", 0.5f}, {"armLeft", 1}, {"armRight", 1}, {"head", 0.6f}, {"rod", -1.5f}};
    for (auto [joint, share] : SHARES)
        clip.Tracks.push_back({Paths().at(joint), Channel::Rotation,
                               Swing(TurnOf(motion.Pose, joint), motion.Sway * share, motion.Length, motion.Rhythm)});
    if (motion.Hop > 0)
        clip.Tracks.push_back({"hip", Channel::Y, Swing(motion.Hop / 2, motion.Hop / 2, motion.Length, motion.Rhythm)});
    ShowFace(clip, Text(DrawingFacts::Of("fisher").Member("poses").Member(motion.Pose), "face"));
    return clip;
}

// Swings the rod back over the shoulder, and forward again as the hook is released.
AnimationClip Casting() {
    constexpr float LENGTH = BoatEntity::WIND_UP;
    constexpr std::pair<const char*, float> TURNS[] = {{"hip", 8}, {"armRight", 70}, {"rod", 28}}; // degrees
    AnimationClip clip{.Name = "cast", .Length = LENGTH, .Next = "normal", .Blend = 0.05f};
    for (auto [joint, turn] : TURNS) {
        float rest = TurnOf("normal", joint);
        clip.Tracks.push_back(
            {Paths().at(joint), Channel::Rotation, {{0, rest}, {LENGTH / 2, rest + turn}, {LENGTH, rest}}});
    }
    ShowFace(clip, "excited");
    return clip;
}

}

SceneObject& FisherRig::Create(SceneObject& parent) {
    SceneObject& feet = parent.NewChild("Fisher");
    feet.SetLayer(parent.Layer());
    std::map<std::string, SceneObject*> made{{"feet", &feet}};
    for (JsonNode joint : DrawingFacts::Of("fisher").Member("joints").Items()) {
        std::string name = Text(joint, "name");
        SceneObject& part = made.at(Text(joint, "parent"))->NewChild(name);
        part.SetPosition(DrawingFacts::Point(joint.Member("at")));
        made[name] = &part;
        if (name == "eyes" || name == "mouth")
            for (const char* face : FACES) part.NewChild(name + face).Add<SpriteRenderer>().Setup(nullptr);
        else if (name != "hip" && name != "rod")
            part.Add<SpriteRenderer>().Setup(nullptr);
    }
    return feet;
}

const std::shared_ptr<const AnimationClips>& FisherRig::Clips() {
    static const std::shared_ptr<const AnimationClips> clips = [] {
        auto all = std::make_shared<AnimationClips>();
        for (const PoseMotion& motion : POSE_MOTIONS) all->push_back(PoseClip(motion));
        all->push_back(Casting());
        return all;
    }();
    return clips;
}

}
