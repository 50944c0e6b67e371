// PictureCamera takes a photo of a catch at sea, for the catch screen. PictureUIWidget turns the photo and the frame
// around it into one image, which the player can save or share.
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

    // Takes a picture at the end of the frame. If an earlier picture is still being taken, calls back at once with
    // null. All materials from one camera show its latest picture. "arrange" may rearrange the scene for the picture:
    // it runs when the frame has already been drawn to the screen.
    void TakePicture(std::function<void(MaterialRef)> onPictureTaken, std::function<void()> arrange = [] {});
    std::vector<uint8_t> ReadPixels() const { return _camera->ReadPixels(); }

private:
    Task TakePictureCR(std::function<void(MaterialRef)> onPictureTaken, std::function<void()> arrange);

    Camera* _camera = nullptr;
    bool _takingPicture = false;
};

class PictureUIWidget : public Component {
public:
    PictureUIWidget& Setup();
    // Saves a picture of the widget, upright even if the widget is tilted. Calls back even if there was no picture to
    // save.
    void TakePicture(const std::string& pictureName, const OrvelWidget& widgetToPicture,
                     std::function<void()> onPictureTaken);

private:
    PictureCamera* _cameraPicture = nullptr;
};

}
