/*
 * Registers SampleScreen under the name by which the tests' blueprints create it.
 */
#include "ui/framework/ViewFixture.h"

static const engine::ComponentClass<SampleScreen> sampleScreenClass("SampleScreen");
