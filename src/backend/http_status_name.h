// Returns the name of an HTTP status, such as "NotFound" for 404, or the number itself if the status has no name.
#pragma once

#include "engine/standard.h"

namespace tidewake {

std::string HttpStatusName(int status);

}
