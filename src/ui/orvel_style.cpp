#include "ui/orvel_style.h"

namespace tidewake {

std::shared_ptr<OrvelStyleData> OrvelStyle::GetStyleData(const OrvelWidgetState& state) const {
    auto data = _base ? _base->GetStyleData(state) : std::make_shared<OrvelStyleData>();
    if (_change) _change(*data, state);
    return data;
}

}
