// The game's pictures as the build has packed them: pages of pixels, and an index of the pictures on them.
#pragma once

#include "engine/render/picture.h"

namespace tidewake {

struct PictureIndex {
    std::vector<std::shared_ptr<const PicturePage>> Pages;
    std::vector<Picture> Pictures;
};

// Reads FOLDER/index.txt, which has two kinds of lines with fields separated by tabs:
//   page NAME FILE WIDTH HEIGHT
//   picture PATH PAGE X Y WIDTH HEIGHT PPU PIVOT_X PIVOT_Y LEFT BOTTOM RIGHT TOP RED GREEN BLUE SHAPE...
// Lengths are in pixels. X and Y count from the page's upper left corner, the pivot from the picture's lower left one.
// PPU is the number of pixels per world unit. RED, GREEN and BLUE, from 0 to 255, multiply the picture's colours. For
// SHAPE, see assets/pictures/shapes.h.
// Damaged lines are left out, with one warning in the log.
PictureIndex ReadPictureIndex(const std::string& folder);

}
