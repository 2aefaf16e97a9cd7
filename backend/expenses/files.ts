import { pdf } from '../drawings'
import type { Area } from '../world'

// What is attached to records in the back office. Each record has its own, and many are called alike.

export const fileOf = (record: number, name: string) => `expense-files/${record}/${name}`

export const main: Area = server =>
  server.app.get('/expense-files/:record{\\d+}/:name{\\w+\\.\\w+}', context => {
    const { record, name } = context.req.param()
    const text = `${record} ${name}`
    const isPdf = name.endsWith('.pdf')
    return context.body(isPdf ? pdf(text) : text, 200, {
      'Content-Type': isPdf ? 'application/pdf' : 'text/plain',
    })
  })
