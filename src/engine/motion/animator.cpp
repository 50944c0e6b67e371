#include "engine/motion/animator.h"

#include "engine/log.h"
#include "engine/scene.h"

namespace tidewake {

namespace {

float Read(const SceneObject& part, Channel channel) {
    switch (channel) {
    case Channel::X: return part.Position().X;
    case Channel::Y: return part.Position().Y;
    case Channel::Rotation: return part.Rotation();
    case Channel::ScaleX: return part.Scale().X;
    case Channel::ScaleY: return part.Scale().Y;
    case Channel::Shown: return part.IsActive();
    }
    return 0;
}

void Write(SceneObject& part, Channel channel, float value) {
    Vec3 position = part.Position(), scale = part.Scale();
    switch (channel) {
    case Channel::X: return part.SetPosition({value, position.Y, position.Z});
    case Channel::Y: return part.SetPosition({position.X, value, position.Z});
    case Channel::Rotation: return part.SetRotation(value);
    case Channel::ScaleX: return part.SetScale({value, scale.Y, scale.Z});
    case Channel::ScaleY: return part.SetScale({scale.X, value, scale.Z});
    case Channel::Shown: return part.SetActive(value > 0.5f);
    }
}

float Moved(Channel channel, float rest, float value) {
    switch (channel) {
    case Channel::ScaleX:
    case Channel::ScaleY: return rest * value;
    case Channel::Shown: return value;
    case Channel::X:
    case Channel::Y:
    case Channel::Rotation: break;
    }
    return rest + value;
}

}

Animator& Animator::Setup(std::shared_ptr<const AnimationClips> clips) {
    _clips = std::move(clips);
    for (const AnimationClip& clip : *_clips) {
        auto& curves = _curves.emplace_back();
        for (const AnimationTrack& track : clip.Tracks) {
            size_t slot = SlotOf(track);
            curves.resize(std::max(curves.size(), slot + 1));
            curves[slot] = &track.Values;
        }
    }
    for (auto& curves : _curves) curves.resize(_slots.size());
    Pose(1); // there is no previous pose to blend with
    return *this;
}

size_t Animator::SlotOf(const AnimationTrack& track) {
    SceneObject* part = track.Part.empty() ? &Object() : Object().Find(track.Part);
    if (!part) LogWarning("\"" + Object().Name() + "\" has no part \"" + track.Part + "\" to move");
    for (size_t i = 0; i < _slots.size(); ++i)
        if (_slots[i].Part == part && _slots[i].Moves == track.Moves) return i;
    float rest = part ? Read(*part, track.Moves) : 0;
    _slots.push_back({part, track.Moves, rest, rest, rest});
    return _slots.size() - 1;
}

void Animator::Play(std::string_view name) {
    auto clip = std::ranges::find(*_clips, name, &AnimationClip::Name);
    if (clip != _clips->end())
        Begin(size_t(clip - _clips->begin()));
    else
        LogWarning("\"" + Object().Name() + "\" has no clip \"" + std::string(name) + "\"");
}

void Animator::Begin(size_t clip) {
    _clip = clip;
    _time = 0;
    _blend = (*_clips)[clip].Blend;
    for (Slot& slot : _slots) slot.Before = slot.Now;
}

void Animator::OnUpdate() {
    if (!_clips) return;
    _time += Scene().Time().Step;
    const AnimationClip& clip = (*_clips)[_clip];
    if (!clip.Loop && !clip.Next.empty() && _time >= clip.Length) {
        float over = _time - clip.Length;
        Play(clip.Next);
        _time = over;
    }
    Pose(_time < _blend ? _time / _blend : 1);
}

// Blends the previous pose (share 0) with the clip's current one (share 1).
void Animator::Pose(float share) {
    const AnimationClip& clip = (*_clips)[_clip];
    float time = clip.Loop && clip.Length > 0 ? std::fmod(_time, clip.Length) : _time;
    for (size_t i = 0; i < _slots.size(); ++i) {
        Slot& slot = _slots[i];
        SceneObject* part = slot.Part.Live();
        if (!part) continue;
        const Curve* curve = _curves[_clip][i];
        float goal = curve ? Moved(slot.Moves, slot.Rest, curve->At(time)) : slot.Rest;
        slot.Now = slot.Moves == Channel::Shown ? goal : Lerp(slot.Before, goal, share);
        Write(*part, slot.Moves, slot.Now);
    }
}

}
