// Returns "NotFound" for 404, and the number itself for a status without a name.
#pragma once

#include "engine/standard.h"

namespace tidewake {

std::string HttpStatusName(int status);

}
