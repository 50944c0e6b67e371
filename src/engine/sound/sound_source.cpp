#include "engine/sound/sound_source.h"

#include "engine/sound/sound_output.h"

namespace tidewake {

constexpr float HIGHEST_PITCH = 8; // a limit, because the mixer has to read a clip faster if its pitch is higher

void SoundSource::SetClip(const SoundClip* clip) {
    if (_clip == clip) return;
    Stop();
    _clip = clip;
}

void SoundSource::SetLoop(bool loop) {
    _settings.Loop = loop;
    Apply();
}

void SoundSource::SetVolume(float volume) {
    _settings.Volume = volume > 0 ? volume : 0; // NaN becomes 0, too
    Apply();
}

void SoundSource::SetPitch(float pitch) {
    _settings.Pitch = pitch > 0 ? std::min(pitch, HIGHEST_PITCH) : 0;
    Apply();
}

void SoundSource::Apply() {
    if (_voice) _mixer->Change(_voice, _settings);
}

void SoundSource::SetPosition(float seconds) {
    bool plays = IsPlaying();
    _start = seconds;
    if (plays) Play();
}

void SoundSource::Play() {
    float start = std::exchange(_start, 0);
    Stop();
    if (!_clip || !CanRunTasks()) return;
    if (!_mixer) _mixer = &SoundOutput::Of(Scene()).Mixer();
    _voice = _mixer->Play(*_clip, _settings, start);
}

void SoundSource::Stop() {
    if (_voice) _mixer->Stop(std::exchange(_voice, 0));
}

bool SoundSource::IsPlaying() const { return _voice && _mixer->IsPlaying(_voice); }

void SoundSource::OnEnabledChanged(bool on) {
    if (!on) Stop();
}

}
