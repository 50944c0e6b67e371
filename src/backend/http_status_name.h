// "NotFound" for 404; the number itself for a status without a name.
#pragma once

#include "engine/standard.h"

namespace tidewake {

std::string HttpStatusName(int status);

}
