// The sky while this player fights a fish. Clouds close in from above, light fans out from behind the boat, and gulls
// circle until the line may break. While the fish pulls, the clouds are faster and the light is brighter. The colours
// show the fish's rarity. Epic fish bring lightning, and legendary fish gold dust.
#pragma once

#include "engine/component.h"
#include "model/wire_enums.h"

namespace tidewake {

class GameCameraController;
class MeshRenderer;
class ParticleSystem;
class Sky;
class SpriteRenderer;

class FightSky : public Component {
public:
    FightSky& Setup(const GameCameraController& camera, const Sky& sky);
    void SetFight(Rarity rarity, float boatX) { _rarity = rarity, _boatX = boatX; }
    // Must be called in every frame. Pull and danger are from 0 to 1.
    void Show(bool isFighting, float pull, float danger);

private:
    static constexpr int ROWS = 2, GULLS = 5;
    static constexpr int TILES = 8; // copies of the clouds' picture in a row, enough for the widest screens

    void ShapeLight();
    void ShowLightning();
    void MoveClouds();
    void MoveGulls();

    const GameCameraController* _camera = nullptr;
    const Sky* _sky = nullptr;
    MeshRenderer* _light = nullptr;
    SpriteRenderer* _clouds[ROWS][TILES] = {};
    SpriteRenderer* _gulls[GULLS] = {};
    SpriteRenderer* _lightning = nullptr;
    ParticleSystem* _goldDust = nullptr;
    Rarity _rarity = Rarity::None;
    float _boatX = 0;
    float _middle = 0;     // x of the point around which the light fans out and the gulls circle
    double _startedAt = 0; // game time
    float _strength = 0;   // of everything here, from 0 to 1
    float _pull = 0;       // from 0 to 1
    float _scatter = 0;    // 0 while the gulls circle, 1 when they are gone
    float _drift = 0;      // how far the clouds have moved, in world units
    float _flash = 0;      // brightness of the lightning, from 0 to 1
    bool _glitters = false;
};

}
