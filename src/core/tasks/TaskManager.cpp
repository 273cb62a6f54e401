#include "core/tasks/TaskManager.h"

namespace Qorvane {

static const ComponentClass<TaskManager> taskManagerClass("Qorvane.Core.CoreLoom.TaskManager");

}
