#include "core/tasks/TaskManager.h"

namespace Game {

static const ComponentClass<TaskManager> taskManagerClass("Qorvane.Core.CoreLoom.TaskManager");

}
