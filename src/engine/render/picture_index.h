// What the build made of our drawings: pages of pixels, and a list of the pictures on them.
#pragma once

#include "engine/render/picture.h"

namespace tidewake {

struct PictureIndex {
    std::vector<std::shared_ptr<const PicturePage>> Pages;
    std::vector<Picture> Pictures;
};

// Reads FOLDER/index.txt, tab-separated lines of two kinds:
//   page NAME FILE WIDTH HEIGHT
//   picture PATH PAGE X Y WIDTH HEIGHT PPU PIVOT_X PIVOT_Y LEFT BOTTOM RIGHT TOP SHAPE...
// X and Y count from the page's upper left corner, the pivot from the picture's lower left one; all but PPU in pixels.
// SHAPE is what assets/pictures/shapes.h found.
// What is damaged is left out, with one line in the log.
PictureIndex ReadPictureIndex(const std::string& folder);

}
