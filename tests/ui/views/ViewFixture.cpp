/*
 * Makes SampleScreen known by name to the blueprints that use it.
 */
#include "ui/views/ViewFixture.h"

static const engine::ComponentClass<SampleScreen> sampleScreenClass("SampleScreen");
