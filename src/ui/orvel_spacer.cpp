#include "ui/orvel_spacer.h"

#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

OrvelSpacer& OrvelSpacer::Create(float mass) { return Create(OrvelSettings::DefaultStyle(), Fluid(mass)); }
OrvelSpacer& OrvelSpacer::Create(SizeRef size) { return Create(OrvelSettings::DefaultStyle(), std::move(size)); }
OrvelSpacer& OrvelSpacer::Create(StyleRef style, float mass) { return Create(std::move(style), Fluid(mass)); }
OrvelSpacer& OrvelSpacer::Create(StyleRef style, SizeRef size) {
    auto& spacer = OrvelUtil::Create<OrvelSpacer>(std::move(style));
    spacer.Object().SetName("Spacer");
    spacer.SetSize(std::move(size));
    return spacer;
}

}
