// Takes photos: of the sea for the catch screen, and of that screen's picture for the file that is kept and shared.
#pragma once

#include "engine/render/camera.h"

namespace tidewake {

class OrvelWidget;

class PictureCamera : public Component {
public:
    static constexpr int PictureWidth = 640, PictureHeight = 640;

    PictureCamera& Setup(uint32_t cullingMask);
    void SetPos(Vec2 position);
    void SetRotation(float degrees) { Object().SetRotation(degrees); }
    void SetBackgroundColor(Color color) { _camera->Background = color; }
    void SetCameraSize(float halfHeight) { _camera->HalfHeight = halfHeight; }

    // At the end of the frame. One at a time: while another is being taken the answer is none, at once. All materials
    // of a camera show its latest picture.
    void TakePicture(std::function<void(MaterialRef)> onPictureTaken);
    std::vector<uint8_t> ReadPixels() const { return _camera->ReadPixels(); }

private:
    Task TakePictureCR(std::function<void(MaterialRef)> onPictureTaken);

    Camera* _camera = nullptr;
    bool _takingPicture = false;
};

class PictureUIWidget : public Component {
public:
    PictureUIWidget& Setup();
    // Upright, however the widget stands. The callback always comes, also when there is no picture to save.
    void TakePicture(const std::string& pictureName, const OrvelWidget& widgetToPicture,
                     std::function<void()> onPictureTaken);

private:
    PictureCamera* _cameraPicture = nullptr;
};

}
